/// <summary>On which side of the speaker a speech bubble lies. It shouldn't hide what he speaks of.</summary>
public enum BubblePlace
{
    Above = 0,
    Below = 1,

    /// <summary>Left or right of him, where there is more room.</summary>
    Beside = 2,
}
