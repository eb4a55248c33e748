using System.Numerics;
using Engine;
using SimpleObjectPool;

namespace MiniGame.SideScrolling;

/// <summary>The swimmer: what he picks up, who catches him, and the little shows of both.</summary>
public class SideScrollingPlayer : Component
{
    const int FightEffect = 1;
    const float SharkBite = .5f;

    [Record]
    public class Effect
    {
        /// <summary>The type of the object whose touch it shows.</summary>
        public int id;
        public float life_time = 1;
        public SceneObject effect = null!;
        public string sound = "";
    }

    public sealed class EffectContainer(int id, SceneObject effect)
    {
        public readonly int id = id;
        public readonly SceneObject effect = effect;
        public float life_time = 1;
    }

    public Effect[] effects = [];
    /// <summary>His two looks, and what holds an enemy in a fight.</summary>
    public SceneObject swimming = null!, fighting = null!, enemy_position = null!;
    /// <summary>They blink while he cannot be caught.</summary>
    public Widget[] renderers = [];
    public float renderer_off_interval = .1f;

    readonly Dictionary<int, ObjectPool<EffectContainer>> effects_pool = [];
    readonly List<EffectContainer> actived_effects = [];
    SideScrollingGame game = null!;
    GameData? game_data;
    SideScrollingObject? collided_object;
    bool _shown = true;
    float renderer_off_time;

    public void Init(SideScrollingGame game)
    {
        this.game = game;
        game_data = game.data;
        foreach (var kind in effects)
            effects_pool.TryAdd(kind.id, new(() => new(kind.id, kind.effect.Copy(game.stage))));
    }

    /// <summary>Nothing is left of the last run.</summary>
    public void Rest()
    {
        StopEffectsAll();
        ShowFight(false);
        SetActiveRenderer(true);
    }

    void ShowFight(bool fights)
    {
        swimming.Active = !fights;
        fighting.Active = fights;
    }

    public void OnTriggerEnter(Body2D other)
    {
        if (game_data is not { is_fight: false } data) return;
        if (other.Get<SideScrollingObject>() is { } thing) Collide(data, thing);
        else if (other.Get<SideScrollingStartPoint>() != null) game.OnPlayStart();
    }

    void Collide(GameData data, SideScrollingObject thing)
    {
        if (thing.GetObjectType() != SideScrollingObject.Enemy)
        {
            PlayEffect(thing.GetObjectType(), thing.Object.WorldPosition);
            thing.ReturnToPool();
        }
        else if (data.ignore_hit_time > 0) return;
        else BeginFight(data, thing);
        foreach (var value in thing.GetEffects()) Apply(data, value);
        var kind = (SPAWN_OBJECT)thing.pool_id;
        data.object_collistion_count[kind] = data.object_collistion_count.GetValueOrDefault(kind) + 1;
    }

    void BeginFight(GameData data, SideScrollingObject enemy)
    {
        ShowFight(data.is_fight = true);
        data.fight_time = SideScrollingGame.Config.default_fight_time;
        collided_object = enemy;
        var root = enemy.GetParent();
        if (root is SideScrollingJellyfish jellyfish) jellyfish.StopAllTweeners();
        if (root is SideScrollingShark shark) shark.PlayAniamtion(SharkBite);
        root.Object.SetParent(enemy_position);
        root.Object.Position = Object.Angles = default;
    }

    void Apply(GameData data, ObjectValue effect)
    {
        switch (effect.type)
        {
            case OBJECT_VALUE_TYPE.SCORE: data.point += (int)effect.value; break;
            case OBJECT_VALUE_TYPE.OXYGEN: data.oxygen += effect.value; break;
            case OBJECT_VALUE_TYPE.SAVE: data.save_guest_count += (int)effect.value; break;
            case OBJECT_VALUE_TYPE.FIGHT_TIME:
                data.fight_time = effect.value;
                if (PlayEffect(FightEffect, enemy_position.WorldPosition) is not { } scuffle) break;
                scuffle.effect.SetParent(enemy_position);
                scuffle.effect.Position = default;
                scuffle.life_time = effect.value;
                break;
        }
        data.event_sum[effect.type] = data.event_sum.GetValueOrDefault(effect.type) + effect.value;
    }

    public void UpdateTimer(float dt)
    {
        var data = game_data!;
        if (data.ignore_hit_time > 0) Blink(data, dt);
        else if (!_shown) SetActiveRenderer(true);
        if (data.is_fight)
        {
            data.fight_time -= dt;
            if (data.fight_time < 0) EndFight(data);
        }
        for (int i = actived_effects.Count - 1; i >= 0; i--)
        {
            var effect = actived_effects[i];
            effect.life_time -= dt;
            if (effect.life_time <= 0) StopEffect(effect);
        }
    }

    void Blink(GameData data, float dt)
    {
        data.ignore_hit_time -= dt;
        if (renderer_off_time < 0)
        {
            SetActiveRenderer(!_shown);
            renderer_off_time = renderer_off_interval;
        }
        renderer_off_time -= dt;
    }

    void EndFight(GameData data)
    {
        ShowFight(data.is_fight = false);
        StopEffects(FightEffect);
        if (collided_object != null) collided_object.ReturnToPool();
        data.ignore_hit_time = SideScrollingGame.Config.ignore_hit_time;
    }

    public void SetActiveRenderer(bool shown)
    {
        _shown = shown;
        foreach (var renderer in renderers) renderer.Alpha = shown ? 1 : 0;
    }

    public EffectContainer? PlayEffect(int id, Vector3 world_position)
    {
        if (!effects_pool.TryGetValue(id, out var pool)) return null;
        var (kind, container) = (effects.First(kind => kind.id == id), pool.Get());
        container.life_time = kind.life_time;
        container.effect.WorldPosition = world_position;
        container.effect.Active = true;
        actived_effects.Add(container);
        SoundManager2.Instance.Play(kind.sound);
        return container;
    }

    public void StopEffect(EffectContainer container)
    {
        container.effect.Active = false;
        actived_effects.Remove(container);
        effects_pool[container.id].Put(container);
    }

    public void StopEffects(int id) => actived_effects.FindAll(container => container.id == id).ForEach(StopEffect);
    public void StopEffectsAll() => actived_effects.ToList().ForEach(StopEffect);
}
