namespace Engine;

public partial class Widget
{
    /// <summary>Layout rules and short forms of files; all else sets fields.</summary>
    public virtual bool ReadAttribute(string name, string text, Values values)
    {
        var box = Box ??= new();
        switch (name)
        {
            case "size":
                var sides = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
                if (sides.Length is not (1 or 2)) throw new FormatException($"'{text}' is not one or two lengths");
                box.Width = values.Length(sides[0]);
                box.Height = values.Length(sides[^1]);
                return true;
            case "width": box.Width = values.Length(text); return true;
            case "height": box.Height = values.Length(text); return true;
            case "min":
                var least = values.Pair(text);
                MinWidth = (int)least.X;
                MinHeight = (int)least.Y;
                return true;
            case "left": box.Left = values.Number(text); return true;
            case "right": box.Right = values.Number(text); return true;
            case "top": box.Top = values.Number(text); return true;
            case "bottom": box.Bottom = values.Number(text); return true;
            case "fill":
                var fill = values.Edges(text);
                box.Top = fill.Top;
                box.Right = fill.Right;
                box.Bottom = fill.Bottom;
                box.Left = fill.Left;
                return true;
            case "x": box.X = values.Number(text); return true;
            case "y": box.Y = values.Number(text); return true;
            case "at": box.At = values.Spot(text); return true;
            case "pivot": Pivot = values.Spot(text); return true;
            case "free": box.Free = values.Truth(text); return true;
            case "grow": box.Grow = values.Number(text); return true;
            case "pad": box.Pad = values.Edges(text); return true;
            case "flow": Object.GetOrAdd<Flow>().Way = (FlowWay)values.Read(text, typeof(FlowWay))!; return true;
            case "hit":
                if (text == "false")
                {
                    if (Get<HitArea>() is { } none) none.Enabled = false;
                    return true;
                }
                var hitArea = Object.GetOrAdd<HitArea>();
                if (text != "true") hitArea.Size = values.Pair(text);
                return true;
            case "click" or "press" or "release" when Get<Trigger>() is null:
                Object.GetOrAdd<HitArea>();
                Object.Add<Trigger>();
                return false;       // the trigger has a field of this name
            default: return false;
        }
    }
}
