/// <summary>What lies on the canvas of the world, each kind on a layer of its own.</summary>
public enum WorldSpaceCanvasLayer
{
    FloatingMessages = 0,
    PersistentMessages = 1,
    SpeechBubbles = 2,
    CurrencyNotifications = 3,
    Misc = 10,
}
