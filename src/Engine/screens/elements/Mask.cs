namespace Engine;

/// <summary>What lies below it is seen and pressed only inside of its box.</summary>
public sealed class Mask : Component;

/// <summary>Seen things that keep presses from what lies behind them, also when they are transparent.</summary>
public interface ICatching
{
    bool CatchesPresses { get; }
}
