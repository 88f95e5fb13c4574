public enum PopupBehavior
{
    /// <summary>Covers what lies behind it, and may pause play.</summary>
    Modal = 0,

    /// <summary>Lets play go on. It takes taps only when one beside it closes it.</summary>
    Floating = 1,
}

public enum PopupAnimType
{
    None = 0,

    /// <summary>Grows from nothing.</summary>
    RectScaleNormal = 1,
    RectFade = 2,
}
