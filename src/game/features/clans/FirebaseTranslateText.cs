using Engine;

/// <summary>Translates what other players have written. Without a clan's chat it is only started.</summary>
public class FirebaseTranslateText : Singleton<FirebaseTranslateText>
{
    [Runtime] public bool initialize;

    public void Initialize() => initialize = true;
}
