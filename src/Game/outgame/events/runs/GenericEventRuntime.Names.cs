/// <content>Names that others use, and the game itself doesn't.</content>
public static partial class GenericEventRuntime
{
    /// <summary>How many coins may still fall. <see cref="GenericEventDropReservation.Clamp"/> does it here.</summary>
    public static int ClampVisibleDropCount(int requested, int cap, int collected, int unsettled, int visible) =>
        (int)Math.Max(0, Math.Min(requested, (long)cap - collected - unsettled - visible));
}
