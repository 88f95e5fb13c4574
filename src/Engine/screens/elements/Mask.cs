namespace Engine;

/// <summary>What lies below it is seen and pressed only inside of its box.</summary>
public sealed class Mask : Component;
