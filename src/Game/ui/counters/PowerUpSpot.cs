using Engine;

/// <summary>
/// Marks where a screen that doesn't show the hero's power has room for <see cref="PowerUpIndicatorController"/>.
/// </summary>
public sealed class PowerUpSpot : Component;
