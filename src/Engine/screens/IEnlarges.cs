namespace Engine;

/// <summary>
/// A component that shows all below its object larger, for longer than a moment. Texts there can be read at smaller
/// sizes.
/// </summary>
public interface IEnlarges
{
    float Scale { get; }
}
