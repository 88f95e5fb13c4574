/// <summary>
/// Selects where a guide's message appears; the number enters the guide's fingerprint.
/// </summary>
public enum StageGuideDisplayKind
{
    SpeechBubble = 0,
    SystemMessage = 1,
}
