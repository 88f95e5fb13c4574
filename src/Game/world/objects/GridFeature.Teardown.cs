using Engine;

/// <summary>
/// While a room is torn down, its things break without dropping anything, and the save doesn't note it.
/// </summary>
public partial class GridFeature
{
    public static bool IsTearDownBreakInProgress => Game.Find<TeardownBreakGuard>() is not null;

    /// <summary>A side room is being torn down, or a scope is open.</summary>
    internal static bool IsTornDown => StageManager.IsSideRoomTeardownInProgress || IsTearDownBreakInProgress;

    /// <summary>Scopes don't nest: the first one to end ends them all.</summary>
    public static TeardownBreakGuard BeginTeardownBreakScope()
    {
        var guard = new TeardownBreakGuard();
        Game.Current.Add(guard);
        return guard;
    }
}

public sealed class TeardownBreakGuard : IDisposable
{
    internal TeardownBreakGuard() { }

    public void Dispose()
    {
        if (Game.Find<TeardownBreakGuard>() is { } open)
            Game.Current.Remove(open);
    }
}
