namespace USER;

/// <summary>A player's profile, levels and purse. The properties mark the part changed, the fields do not.</summary>
public class Info() : ISaveable("USER_Info")
{
    /// <summary>Epoch seconds.</summary>
    [Saved] public long create_time = TimeControl.GetUtcDate();
    [Saved] public long id;
    [Saved] public string player_id = "", name = "";
    [Saved] public int gender;
    [Saved(Missing = 1)] public int rank = 1;
    /// <summary>Counted from the start of the level.</summary>
    [Saved] public int exp;
    [Saved] public int coin;
    [Saved(Missing = 10)] public int bell;
    [Saved] public int heart, clover, cash, point, daily_coin;
    /// <summary>The levels of the two stores.</summary>
    [Saved(Missing = 1)] public int silo = 1, barn = 1;
    /// <summary>Of the main map and of the second.</summary>
    [Saved] public int town_rank, town_exp, town_rank2, town_exp2;
    [Saved] public int club_coin, vip_coin, photo;
    [Saved] public string photo_url = "";

    public string player_linked_id = "";
    public long timestamp;

    public long CreateTime { get => create_time; set => Change(ref create_time, value); }
    public long ID { get => id; set => Change(ref id, value); }
    public string Name { get => name; set => Change(ref name, value); }
    public int Gender { get => gender; set => Change(ref gender, value); }
    public int Rank { get => rank; set => Change(ref rank, value); }
    public int Exp { get => exp; set => Change(ref exp, value); }
    public int Coin { get => coin; set => Change(ref coin, value); }
    public int Bell { get => bell; set => Change(ref bell, value); }
    public int Heart { get => heart; set => Change(ref heart, value); }
    public int Clover { get => clover; set => Change(ref clover, value); }
    public int Cash { get => cash; set => Change(ref cash, value); }
    public int Point { get => point; set => Change(ref point, value); }
    public int DailyCoin { get => daily_coin; set => Change(ref daily_coin, value); }
    public int Silo { get => silo; set => Change(ref silo, value); }
    public int Barn { get => barn; set => Change(ref barn, value); }
    public int TownRank { get => town_rank; set => Change(ref town_rank, value); }
    public int TownExp { get => town_exp; set => Change(ref town_exp, value); }
    public int TownRank2 { get => town_rank2; set => Change(ref town_rank2, value); }
    public int TownExp2 { get => town_exp2; set => Change(ref town_exp2, value); }
    public int ClubCoin { get => club_coin; set => Change(ref club_coin, value); }
    public int VipCoin { get => vip_coin; set => Change(ref vip_coin, value); }
    public int Photo { get => photo; set => Change(ref photo, value); }
    public string PhotoUrl { get => photo_url; set => Change(ref photo_url, value); }

    public string PlayerID { get => player_id; set => player_id = value; }
    public string LinkedID { get => player_linked_id; set => player_linked_id = value; }
    public long Timestamp { get => timestamp; set => timestamp = value; }
    /// <summary>Of the slot machine, for this run.</summary>
    public int GameScore { get; set; }

    public override void Load(IData stream)
    {
        base.Load(stream);
        isChanged = false;
    }

    public void AddScore(int value)
    {
        GameScore += value;
        isChanged = true;
    }

    public int GetSiloCapacity() => Capacity(GameDatabase.Instance.silo_storage, silo);
    public int GetBarnCapacity() => Capacity(GameDatabase.Instance.barn_storage, barn);
    public DecoScoreData? GetTownRankData() => GameDatabase.Instance.map_deco_scores[TOWN.Maps.Sunmere].FindLast(row => row.rank <= town_rank);

    static int Capacity(List<StorageData> steps, int level)
    {
        for (int n = steps.Count - 1; n >= 0; n--)
            if (steps[n].level <= level || n == 0) return steps[n].capacity;
        return 0;
    }
}
