using Engine;

/// <summary>Marks the room in which the boss of the wave mode waits.</summary>
public sealed class WaveModeBossRoom : Component;
