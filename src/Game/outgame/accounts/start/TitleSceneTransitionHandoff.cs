using Engine;

/// <summary>Lets the boot scene ask the title to begin covered, so that nothing flashes between the two.</summary>
public static class TitleSceneTransitionHandoff
{
    public static void RequestStartCovered() => Game.Own<StartCovered>();

    public static void ResetOnRuntimeStart() => Clear();

    public static void Clear() => ConsumeStartCovered();

    /// <summary>True once for each request.</summary>
    public static bool ConsumeStartCovered()
    {
        if (Game.Find<StartCovered>() is not { } asked)
            return false;
        Game.Current.Remove(asked);
        return true;
    }

    sealed class StartCovered;
}
