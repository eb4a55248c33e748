using Engine;

/// <summary>The online service of one feature.</summary>
public class GameSparksItem : Component;
