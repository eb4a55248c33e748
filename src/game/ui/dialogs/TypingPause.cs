using Engine;

namespace TOWN;

/// <summary>While a question stands, the field that was being typed in gets no keys.</summary>
struct TypingPause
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
