using Engine;

/// <summary>Signs in to the account by e-mail address that belongs to this machine's, and makes it the first time.</summary>
public class NetEventFirebase : NetEventBase
{
    public override void Enter()
    {
        base.Enter();
        var wrapper = FirebaseManager.Instance;
        string user_id = Preferences.Text(NetEventLoginPlayfab.Account) + wrapper.mail_domain;
        if (wrapper.user?.Email == user_id || SignIn(wrapper, user_id)) Succeed();
        else Fail("770 Loading failed.");
    }

    static bool SignIn(FirebaseManager wrapper, string email)
    {
        // The address is made of a public id, so the password must not be.
        string key = "password." + email;
        if (Secrets.Get(key) == "") Secrets.Set(key, Dice.Secret());
        var auth = wrapper.firebaseAuth ??= new();
        auth.Register(email, Secrets.Get(key));
        wrapper.user = auth.WithPassword(email, Secrets.Get(key));
        if (wrapper.user == null) return false;
        wrapper.SetAnalyticUserId(email);
        FirebaseTranslateText.Instance.Initialize();
        return true;
    }
}

/// <summary>Has the shop for real money set up. The start does not wait for that.</summary>
public class NetEventPurchasing : NetEventBase
{
    public override void Enter()
    {
        base.Enter();
        if (PurchaseManager.instance != null) PurchaseManager.instance.InitializePurchasing();
        Succeed();
    }
}

/// <summary>Starts the rewarded pass. Our own back end issues it, so the game needs no credentials of its own.</summary>
public class NetEventFacebook : NetEventBase
{
    public override void Enter()
    {
        base.Enter();
        FacebookManager.Initialize();
        Succeed();
    }
}

/// <summary>Begins a session in the journal of milestones, where the scene keeps one.</summary>
public class NetEventAdjust : NetEventBase
{
    public override void Enter()
    {
        base.Enter();
        if (World.FindAny<LogEventSystem.AdjustLogEvent>() != null) LogEventSystem.AdjustLogEvent.StartSession();
        Succeed();
    }
}
