namespace UI;

/// <summary>The pool for effects of the interface; their templates are in content/ui.</summary>
public class GameObjectPool : NamedPool<GameObjectPool>
{
    static readonly (int Count, string Names)[] Standard =
    [
        (10, "exp exp_plus gold gold_plus cash clover bell object object_2 object_3 island ingot heart people complete vip vip_plus"),
        (5, "object_shard_2"),
        (1, "mission"),
    ];

    protected override void Start() => Default();

    public void Default()
    {
        foreach (var (count, names) in Standard)
            foreach (var name in names.Split(' ')) Register("ui/ui_obtain_" + name, count);
        Register("ui/ui_buff_mark", 20);
        Register("ui/ui_club_mission_use", 1);
        Register("ui/ui_club_mission_point", 1);
    }

    /// <summary>The model of a buff, if one has been registered with the resources.</summary>
    public void RegisterItem(int id, int count) => RegisterModel(GameDatabase.Instance.buffs.Find(buff => buff.id == id)?.resource, count);
    public void RegisterTrap(int id, int count) => RegisterModel(GameDatabase.findTrap(id)?.resource, count);

    void RegisterModel(string? resource, int count) => Register(ResourceManager.Instance.Load("model_" + resource), count);
}
