namespace Engine;

/// <summary>Units from each side of a picture that are never stretched.</summary>
public readonly record struct Slices(float Left, float Top, float Right, float Bottom);
