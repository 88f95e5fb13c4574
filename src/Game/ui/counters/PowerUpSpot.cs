using Engine;

/// <summary>Where a screen without the hero's power has room for the news that it rose.</summary>
public sealed class PowerUpSpot : Component;
