namespace Engine;

/// <summary>Seen things that keep presses from what lies behind them, also when they are transparent.</summary>
public interface ICatching
{
    bool CatchesPresses { get; }
}
