/// <summary>The layers of <see cref="WorldSpaceCanvasRoot"/>, one for each kind of thing.</summary>
public enum WorldSpaceCanvasLayer
{
    FloatingMessages = 0,
    PersistentMessages = 1,
    SpeechBubbles = 2,
    CurrencyNotifications = 3,
    Misc = 10,
}
