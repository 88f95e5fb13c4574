/// <summary>What one step of the lessons says, and the goal that it leaves behind.</summary>
[Folder("lessons", Many = true)]
public sealed class TutorialStepData : ContentRecord
{
    public required TutorialStepType stepType;

    /// <summary>Keys of texts, in their order. A step that says nothing never begins.</summary>
    public string[] messages = [];

    /// <summary>Take the place of the first messages when the hero comes home as a winner.</summary>
    public string[] toWinner = [];

    /// <summary>One kind for each message; those that are missing are speech bubbles.</summary>
    public MessageKind[] messageKinds = [];

    /// <summary>Where the bubbles hang, so that they don't hide what they speak of.</summary>
    public BubblePlace place;
    public TutorialMilestoneType nextMilestoneType;

    public string MessageOf(int message) =>
        message < toWinner.Length && GameManager.Instance.Waking.HasWon ? toWinner[message] : messages[message];

    public MessageKind KindOf(int message) =>
        message < messageKinds.Length ? messageKinds[message] : MessageKind.SpeechBubble;

    public enum MessageKind
    {
        SpeechBubble = 0,
        SystemMessage = 1,
    }
}
