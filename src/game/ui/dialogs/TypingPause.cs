using Engine;

/// <summary>While a question stands, no key goes into the field behind it.</summary>
sealed class TypingPause
{
    SceneObject? _field;

    public void Begin()
    {
        if (Pointer.Selected != null) _field = Pointer.Selected;
        Pointer.Select(null);
    }

    public void End()
    {
        if (_field != null && _field.ActiveInTree) Pointer.Select(_field);
        _field = null;
    }
}
