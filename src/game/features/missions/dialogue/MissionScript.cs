using System.Collections;
using System.Numerics;
using Engine;
using R3;
using TOWN;
using Sequence = Engine.Sequence;

/// <summary>The popup "event": a dialogue between a speaker on the left and one on the right.</summary>
public class MissionScript : ScriptPlayer
{
    public static readonly Subject<int> onBegin = new(), onEnd = new();
    public static readonly Subject<ScriptData.VALUE> onScriptBegin = new(), onScriptEnd = new();

    public NPC left = new(), right = new();

    /// <summary>The speaker in front.</summary>
    [Runtime] public NPC? current;
    [Runtime] public int mission_id;

    Action? onScriptEnter, onScriptExit;

    public void OnScriptEnter(Action? callback) => onScriptEnter = callback;
    public void OnScriptExit(Action? callback) => onScriptExit = callback;

    public string GetResource(ScriptData.VALUE line) => Portrait.Resource(line.npc, line._2d);
    public string GetNPCName(ScriptData.VALUE line) => GameDatabase.FindNpc(line.npc)?.name ?? "";

    public override void Open(int id)
    {
        mission_id = id;
        Reset();
        base.Open(id);
    }

    public void Reset()
    {
        left.Reset();
        right.Reset();
        current = null;
        next.Active = finish.Active = false;
    }

    public override IEnumerator Play(int id)
    {
        onBegin.OnNext(id);
        return base.Play(id);
    }

    protected override Label Introduce(ScriptData.VALUE line)
    {
        var speaker = line.side == "left" ? left : right;
        if (current != speaker) current?.Back();
        current = speaker;
        if (speaker.Load(GetResource(line), GetNPCName(line))) speaker.Enter();
        else speaker.Front();
        speaker.id = line.npc;
        onScriptBegin.OnNext(line);
        return speaker.script_label;
    }

    protected override void Passed(ScriptData.VALUE line) => onScriptEnd.OnNext(line);

    protected override void Finished()
    {
        onScriptEnter = onScriptExit = null;
        onEnd.OnNext(mission_id);
    }

    [Record]
    public class NPC
    {
        const float Behind = .9f, Folded = .01f;

        public Widget portrait = null!, name = null!, script = null!;
        public Label name_label = null!, script_label = null!;

        [Runtime] public int id;
        [Runtime] public string resource = "";
        /// <summary>The story has loaded a portrait that has yet to come in.</summary>
        [Runtime] public bool enter;
        [Runtime] public SceneObject? @object;

        Sequence? _moving;

        /// <summary>Takes another speaker's portrait and name; false when it shows that portrait already.</summary>
        public bool Load(string picture, string speaker)
        {
            if (picture == resource) return false;
            StopSequence();
            CommonUtility.Delete(ref @object, Immediate: true);
            resource = picture;
            @object = Portrait.Make(picture, portrait.Object);
            name_label.Text = speaker;
            return true;
        }

        public void Write(string line) => ScriptPlayer.Write(script_label, line);

        public void Enter()
        {
            StopSequence();
            name.Alpha = script.Alpha = portrait.Alpha = 0;
            Front();
            _moving!.Join(portrait.FadeTo(1, Pause));
        }

        public void Front()
        {
            script_label.Text = "";
            Move(1, Color.White).Join(name.FadeTo(1, Pause)).Join(script.FadeTo(1, Pause))
                .Join(script.Object.ScaleTo(1, Pause));
        }

        public void Back()
        {
            Move(Behind, new(.8f, .8f, .86f));
            name.Alpha = script.Alpha = 0;
            script.Object.Scale = new Vector3(Folded);
        }

        Sequence Move(float scale, Color light)
        {
            StopSequence();
            SetColor(light);
            _moving = Tweens.Sequence(portrait.Object);
            return @object != null ? _moving.Append(@object.ScaleTo(scale, Pause)) : _moving;
        }

        public void SetColor(Color color)
        {
            if (@object != null) @object.GetAllBelow<Sprite>().ForEach(part => part.Color = color);
        }

        public void StopSequence()
        {
            _moving?.Complete();
            _moving = null;
        }

        public void Reset()
        {
            StopSequence();
            id = 0;
            enter = false;
            resource = "";
            name.Alpha = script.Alpha = portrait.Alpha = 0;
        }
    }
}
