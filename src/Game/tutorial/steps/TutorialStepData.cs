/// <summary>What one step of the lessons says, and the goal that the player gets when it ends.</summary>
[Folder("lessons", Many = true)]
public sealed class TutorialStepData : ContentRecord
{
    public required TutorialStepType stepType;

    /// <summary>The keys of its texts, in order. A step without any never begins.</summary>
    public string[] messages = [];

    /// <summary>Replace the first messages if the hero has won his last run.</summary>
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
