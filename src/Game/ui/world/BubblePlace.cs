/// <summary>Where a speech bubble lies, seen from whoever speaks: never on what he speaks of.</summary>
public enum BubblePlace
{
    Above = 0,
    Below = 1,

    /// <summary>Where there is more room.</summary>
    Beside = 2,
}
