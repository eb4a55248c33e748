using Engine;

/// <summary>The named colours that texts and widgets of all screens share; the start scene sets them.</summary>
public class ColorPool : Singleton<ColorPool>
{
    [Record] public class SCRIPT { public Color @default, red, blue; }
    [Record] public class POPUP { public Color white, green, red, blue, yellow, brown; }
    [Record] public class COUNT { public Color red; }
    /// <summary>By the colour number of a clan's mark.</summary>
    [Record] public class CLAN { public List<Color> color_list = []; }
    /// <summary>By the grade of a building, the first for grade 1.</summary>
    [Record] public class GRADE { public List<Color> list = []; }
    [Record] public class PACKAGE { public Color yellow, yellow2, blue, blue2; }

    public SCRIPT script = new();
    public POPUP popup = new();
    public COUNT count = new();
    public CLAN clan = new();
    public GRADE grade = new();
    public PACKAGE package = new();

    /// <summary>From cheap to dear, for the prices of the newsstand.</summary>
    public Gradient new_stand = new();
}
