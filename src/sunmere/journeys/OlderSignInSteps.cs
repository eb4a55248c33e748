using Engine;

namespace Sunmere;

/// <summary>Steps of the start that its chain does not hold, and the oldest way to sign in.</summary>
static class OlderSignInSteps
{
    static NetEventBase _step = null!;
    static LoginBase _signIn = null!;
    static bool _ended;

    static T Make<T>(string name) where T : Component =>
        typeof(T).Assembly.GetType(name) is { } type && Activator.CreateInstance(type) is T made
            ? new SceneObject(name).Add(made)
            : throw new Refusal("there is none");

    static void Enter(NetEventBase step)
    {
        _step = step;
        step.Enter();
    }

    [Step("begin the start's older step _")]
    static void Begin(string name) => Enter(Make<NetEventBase>(name));

    [Step("begin the start's developer step as _ with _")]
    static void BeginAs(string name, string phrase)
    {
        var step = Make<NetEventLoginIDandPassword>(nameof(NetEventLoginIDandPassword));
        (step.id, step.password) = (name, phrase);
        Enter(step);
    }

    /// <summary>It holds the start until its controls are used.</summary>
    [Step("begin the start's pause")]
    static void Pause()
    {
        var step = Make<NetEventWait>(nameof(NetEventWait));
        (step.reset, step.connect, step.message) = (new("reset"), new("connect"), new("message"));
        Enter(step);
    }

    [Step("tell that step _")]
    static void Tell(string message) => _step.Object.Send(message);

    /// <summary>Either "SUCCESS" or "FAILURE".</summary>
    [Step("expect that step to end in _")]
    static void ExpectEnd(NetEventBase.STATE wanted)
    {
        var state = NetEventBase.STATE.CONTINUE;
        Journey.Until(() => (state = _step.DoUpdate()) != NetEventBase.STATE.CONTINUE, "it goes on", seconds: 20);
        _step.Exit();
        _step.Object.Destroy();
        if (state != wanted) throw new Refusal($"it ended in {state}: {_step.trouble}");
    }

    /// <summary>By the name of its component.</summary>
    [Step("sign in by _")]
    static void SignInBy(string name)
    {
        _signIn = Make<LoginBase>(name);
        _ended = false;
        LoginBase.logincomplete = () => _ended = true;
        Journey.Frames(1);
        _signIn.Execute();
    }

    [Step("expect that sign-in to find me")]
    static void ExpectMe()
    {
        Journey.Until(() => _ended, "it does not end");
        if (_signIn.data?.UserId != GameSparksHelpers.GetPlayerID()) throw new Refusal($"it found '{_signIn.data?.UserId}'");
        _signIn.Object.Destroy();
    }
}
