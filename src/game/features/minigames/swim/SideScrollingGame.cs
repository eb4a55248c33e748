using System.Numerics;
using Engine;
using TOWN;

namespace MiniGame.SideScrolling;

/// <summary>
/// The swim: Ted swims to the right, dives while the button is held, and goes on until his air is used up.
/// </summary>
public class SideScrollingGame : Component
{
    [Record]
    public class CameraFollower
    {
        public SceneObject target = null!;
        public Vector3 offset;
    }

    /// <summary>A wider window sees further: things must come and go beyond its edges too.</summary>
    const float UsuallyWidest = 2.4f;

    /// <summary>
    /// All that swims lies below it, in metres. It is moved against the camera, which is only a place.
    /// </summary>
    public SceneObject stage = null!;
    public SceneObject camera = null!;
    public SceneObject player_begin_position = null!, camera_begin_position = null!, play_begin_position = null!;
    public SideScrollingPlayer player = null!;
    public SideScrollingObjectPool pool = null!;
    public SideScrollingObjectDestoryer destroyer = null!;
    public SideScrollingObjectSpawn[] spawners = [];
    public List<CameraFollower> cam_followers = [];
    public BackgroundLoop[] backgrounds = [];

    public readonly GameData data = new();

    Action<GameData>? _onBegin, _onEnd, _onUpdate;
    State _state;
    bool is_inited;

    public static TownGlobalSetting.MINIGAME_SIDESCORLLING Config => TownGlobalSetting.Instance.minigame_sidescorlling;

    public void SetOnBegine(Action<GameData> listener) => _onBegin += listener;
    public void SetOnEnd(Action<GameData> listener) => _onEnd += listener;
    public void SetOnUpdate(Action<GameData> listener) => _onUpdate += listener;

    public SideScrollingGame Init()
    {
        if (is_inited) return this;
        is_inited = true;
        foreach (var spawner in spawners) spawner.pool = pool;
        pool.Init();
        player.Init(this);
        destroyer.game = this;
        return this;
    }

    public SideScrollingGame Begin(IEnumerable<MISSION?> missions)
    {
        player.Object.Position = player_begin_position.Position;
        player.Object.Angles = default;
        camera.Position = camera_begin_position.Position;
        _state = State.START;
        data.Reset();
        data.missions.AddRange(missions.OfType<MISSION>().Select(mission => mission.Copy()));
        data.speed = new(Config.intro_move_speed, 0);
        data.oxygen_max = data.oxygen = Config.default_oxygen;
        data.oxygen_consum_reject_time = Config.oxygen_consum_reject_time;
        _onBegin?.Invoke(data);
        player.Rest();
        pool.DeactiveAllObjects();
        foreach (var spawner in spawners) spawner.Init();
        // The destroyer must be behind the start again before it next looks around.
        LateUpdate();
        return this;
    }

    public void OnPlayStart()
    {
        _state = State.PLAY;
        data.is_started = true;
        foreach (var spawner in spawners) spawner.Begin();
    }

    public void OnPause() => data.pause = true;
    public void OnUnpause() => data.pause = false;

    public void OnGameEnd()
    {
        SideScrollingMission.Update(data, last: true);
        _onEnd?.Invoke(data);
    }

    protected override void Update()
    {
        float step = data.delta_time = data.pause || data.end || _state == State.NONE ? 0 : Time.Delta;
        if (step <= 0) return;
        if (data.is_started) data.play_time += step;
        if (_state == State.PLAY) InputPlay(step);
        Move(step);
        if (_state == State.PLAY)
        {
            Tilt(step);
            CameraPlay();
            UpdateController(step);
        }
        SideScrollingMission.Update(data, last: false);
        foreach (var spawner in spawners) spawner.Count(step);
        player.UpdateTimer(step);
        _onUpdate?.Invoke(data);
        foreach (var strip in backgrounds) strip.Show(data.play_time);
    }

    protected override void LateUpdate()
    {
        stage.Position = -camera.Position;
        var reach = new Vector3(Math.Max(1, Screen.Aspect / UsuallyWidest), 1, 1);
        foreach (var follower in cam_followers) follower.target.Position = camera.Position + follower.offset * reach;
    }

    void InputPlay(float step)
    {
        bool pressed = Input.ButtonHeld(0) || Input.Touches.Count > 0 || Input.Held(Key.Space);
        if (pressed && !data.is_clicked) SoundManager2.Instance.Play("swim_dive");
        data.is_clicked = pressed;
        data.speed.X = Math.Min(data.speed.X + step * Config.move_horizontal_speed, Config.move_horizontal_speed);
        var limits = Config.move_vertical_speed;
        float rise = pressed ? Math.Min(data.speed.Y, 0) + step * limits.Min : data.speed.Y + step * limits.Max;
        data.speed.Y = data.is_fight ? 0 : Math.Clamp(rise, limits.Min, limits.Max);
        // On the floor there is no dive left to undo, so letting go lifts him at once.
        if (!pressed && player.Object.Position.Y <= Config.height_range.Min) data.speed.Y = Math.Max(data.speed.Y, 0);
    }

    void Move(float step)
    {
        var place = player.Object.Position + new Vector3(data.speed * step, 0);
        player.Object.Position =
            place with { Y = Math.Clamp(place.Y, Config.height_range.Min, Config.height_range.Max) };
    }

    void Tilt(float step)
    {
        if (data.is_fight) return;
        var limits = Config.move_vertical_speed;
        float wanted = Config.rotate_range.At((data.speed.Y - limits.Min) / (limits.Max - limits.Min));
        float angle = MathF.IEEERemainder(player.Object.Angles.Z, 360);
        player.Object.Angles = new(0, 0, float.Lerp(angle, wanted, Config.rotate_speed * step));
    }

    void CameraPlay()
    {
        float lead = player.Object.Position.X + Config.camera_offset;
        if (camera.Position.X < lead) camera.Position = camera.Position with { X = lead };
    }

    void UpdateController(float step)
    {
        if (data.AllowOxygenConsum)
        {
            data.oxygen = Math.Clamp(data.oxygen - step * Config.oxygen_per_sec, 0, Config.default_oxygen);
            data.distance = Math.Max(player.Object.Position.X - play_begin_position.Position.X, 0);
        }
        else data.oxygen_consum_reject_time -= step;
        if (data.oxygen > 0) return;
        data.end = true;
        OnGameEnd();
    }
}
