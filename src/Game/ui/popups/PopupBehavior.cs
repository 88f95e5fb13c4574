public enum PopupBehavior
{
    /// <summary>Keeps taps from what lies behind it, and may pause the game.</summary>
    Modal = 0,

    /// <summary>Never pauses the game. It lets taps through, unless a tap beside it closes it.</summary>
    Floating = 1,
}

public enum PopupAnimType
{
    None = 0,

    /// <summary>Grows from nothing.</summary>
    RectScaleNormal = 1,
    RectFade = 2,
}
