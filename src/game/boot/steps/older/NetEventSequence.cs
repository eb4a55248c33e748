/// <summary>A step that is made of steps. When one of them fails, it does.</summary>
public class NetEventSequence : NetEventBase
{
    public NetEventBase[] nodes = [];

    NetEventBase? current;
    int index;

    public override void Enter()
    {
        base.Enter();
        Next(0);
    }

    public override void Exit()
    {
        base.Exit();
        Next(nodes.Length);
    }

    void Next(int value)
    {
        if (current != null) current.Exit();
        index = value;
        current = nodes.ElementAtOrDefault(value);
        if (current != null) current.Enter();
    }

    public override STATE DoUpdate()
    {
        if (current == null) return STATE.SUCCESS;
        var answer = current.DoUpdate();
        trouble = current.trouble;
        if (answer != STATE.SUCCESS) return answer;
        Next(index + 1);
        return STATE.CONTINUE;
    }
}
