using System.Collections;
using Engine;

/// <summary>Messages to several objects at once, some of them later.</summary>
[Record]
public class SignalSender
{
    public bool onlyOnce;
    public ReceiverItem[] receivers = [];
    [Runtime] public bool hasFired;

    /// <summary>Sends another message than the one set, from now on.</summary>
    public void SendSignals(Component sender, string action)
    {
        foreach (var item in receivers) item.action = action;
        SendSignals(sender);
    }

    /// <summary>Those with a delay go out as routines of the sender: they are lost when it is switched off.</summary>
    public void SendSignals(Component sender)
    {
        if (hasFired && onlyOnce) return;
        foreach (var item in receivers)
        {
            if (item.delay > 0) sender.StartRoutine(item.SendWithDelay());
            else item.Send();
        }
        hasFired = true;
    }
}

[Record]
public class ReceiverItem
{
    public SceneObject? receiver;
    public string action = "OnSignal";
    /// <summary>Seconds.</summary>
    public float delay;

    public void Send()
    {
        if (receiver != null) receiver.Send(action);
    }

    public IEnumerator SendWithDelay()
    {
        yield return delay;
        Send();
    }
}
