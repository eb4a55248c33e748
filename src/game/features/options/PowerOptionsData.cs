using AzureClient;

/// <summary>What a level of graphics power shows. The back end sends the levels with the account.</summary>
public class PowerOptionsData : OptionsData
{
    public const int Saving = 0, Normal = 1;

    public int level, height;
    public bool shadow, bloom, water;
    public int target_frame;
    public bool vsync, texture, guest, mesh, ground, build;

    public static PowerOptionsData MakeOption(AZData record, int level) => new()
    {
        level = level,
        height = record.GetIntOrDefault("height", -1),
        shadow = record.GetBooleanOrDefault("shadow", true),
        bloom = record.GetBooleanOrDefault("bloom"),
        water = record.GetBooleanOrDefault("water", true),
        target_frame = record.GetIntOrDefault("targetframe", 30),
        vsync = record.GetBooleanOrDefault("vsync", true),
        texture = record.GetBooleanOrDefault("texture", true),
        guest = record.GetBooleanOrDefault("guest", true),
        mesh = record.GetBooleanOrDefault("mesh", true),
        ground = record.GetBooleanOrDefault("ground", true),
        build = record.GetBooleanOrDefault("build", true),
    };
}
