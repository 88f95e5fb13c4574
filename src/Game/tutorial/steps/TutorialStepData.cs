using System.Collections;
using Engine;

/// <summary>
/// A lesson, also called a step: what it says, when it may begin, and the goal that the player gets when it ends. One
/// that does more than speak has a class of its own, which its file names as "kind".
/// </summary>
[Folder("lessons", Many = true)]
public class TutorialStepData : ContentRecord, IChecked
{
    public TextRecord[] messages = [];

    /// <summary>Replace the first messages if the hero has won his last run.</summary>
    public TextRecord[] toWinner = [];

    /// <summary>
    /// One kind for each message; those that are missing are speech bubbles. Needed only where the same speaker says
    /// both: without a speaker, each line is a message.
    /// </summary>
    public MessageKind[] messageKinds = [];

    /// <summary>Where the bubbles hang, so that they don't hide what they speak of.</summary>
    public BubblePlace place;

    /// <summary>
    /// What the player reads at the end that he shall do next, and the lights that lead there. They lie on the cells
    /// that a <see cref="TutorialEffectTrigger"/> marks.
    /// </summary>
    public TutorialMilestoneType nextMilestoneType;
    public TutorialFloorTriggerType light;

    /// <summary>Null for a lesson that begins on a cell of a floor, or by a call.</summary>
    public LessonMoment? begins;

    /// <summary>
    /// The gate of that floor stays shut until the player has had this lesson. Its moment comes only once, so there
    /// can't be a condition, nor a class that might have one.
    /// </summary>
    public RoomType? opensGateOf;

    /// <summary>It can't be taught before this one.</summary>
    public TutorialStepType? afterLesson;

    /// <summary>
    /// It isn't taught a second time, even if its moment comes again, until all lessons begin anew or the game is
    /// started again.
    /// </summary>
    public bool onlyOnce;

    /// <summary>The word after which its entry is called.</summary>
    public TutorialStepType stepType => Enum.TryParse(Name, out TutorialStepType step) ? step : TutorialStepType.None;

    /// <summary>Without a class of its own, a lesson is said in passing.</summary>
    bool IsRemark => GetType() == typeof(TutorialStepData);

    protected static TutorialManager Lessons => TutorialManager.Instance;
    protected static LessonWords Words => Lessons.Words;
    protected static LessonScreen Screen => Lessons.Screen;
    protected static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>How many messages it says, if its class knows that; null for any number.</summary>
    protected virtual int? MessageCount => null;

    /// <summary>
    /// False where the hero is at the wrong place for it, or hasn't seen yet what it speaks of. Most lessons belong to
    /// the floors that teach.
    /// </summary>
    public virtual bool CanBegin =>
        Lessons.IsTutorialActive
        && TutorialManager.IsTutorialStage
        && (afterLesson is not { } before || Lessons.IsStepCompleted(before));

    /// <summary>
    /// Where save and server remember it once it has ended. Null for a lesson that comes again after each start of the
    /// game.
    /// </summary>
    public virtual TaughtLesson? Record => null;

    /// <summary>
    /// Whether the save counts it as taught; null when the save keeps nothing of it. Only lessons that are noted by
    /// something else than their own end say it themselves.
    /// </summary>
    public virtual bool? IsSaved => Record is { } record ? TutorialManager.IsTaught(record.Flag(Save.Server)) : null;

    /// <summary>
    /// Whether once was enough: the account has had it, on any device, or the player since the start of the game.
    /// Nothing else decides whether a lesson comes again.
    /// </summary>
    public bool WasTaught => IsSaved == true || (onlyOnce && Lessons.IsStepCompleted(stepType));

    /// <summary>
    /// Whether the hero first finishes a blow that he has begun, so that the player sees its effect.
    /// </summary>
    public virtual bool WaitsForBlow => true;

    /// <summary>
    /// Whether the hero stands still until it lets him go. Words that ask for nothing stop nobody, or each would cost
    /// the player a press.
    /// </summary>
    public virtual bool StopsHero => !IsRemark;

    /// <summary>What the player shall do next.</summary>
    public virtual (TutorialMilestoneType Milestone, TutorialFloorTriggerType Light) Goal => (nextMilestoneType, light);

    /// <summary>
    /// What happens. The step ends with <see cref="TutorialManager.EndTutorialSequence"/>, and whatever follows that
    /// call is a practice.
    /// </summary>
    /// <param name="hold">Time, view and keys are borrowed through it, and come back whatever ends the lesson.</param>
    /// <param name="speaker">The hero, or whoever else speaks.</param>
    public virtual IEnumerator Teach(LessonHold hold, SceneObject? speaker) =>
        Lessons.Remarks.Co_Teach(hold, this, speaker);

    public virtual void Check(ContentCheck check)
    {
        if ($"{stepType}" != Name)
            check.Mistake($"expected a word of {nameof(TutorialStepType)}, found \"{Name}\"");
        // It would fail halfway, or leave out the last ones.
        if (messages.Length == 0 || messages.Length != (MessageCount ?? messages.Length))
            check.Mistake($"messages: this lesson says {MessageCount ?? 1}, found {messages.Length}", "messages");
        if (begins is not null && check.AllBefore(this).FirstOrDefault(one => one.begins == begins) is { } other)
            check.Mistake($"begins: {other} begins then, so this lesson never would", "begins");
        if (opensGateOf is not null && (begins is null || afterLesson is not null || !IsRemark))
            check.Mistake(
                "opensGateOf: the gate might stay shut with \"kind\" or \"afterLesson\", or without \"begins\"",
                "opensGateOf"
            );
        if (IsRemark && begins is { withBlessing: not null } or { overBoard: not null })
            check.Mistake("begins: the board would hide a remark, so this lesson needs a \"kind\"", "begins");
        if (IsRemark && messageKinds.Length > 0)
            check.Mistake("messageKinds: a remark is always a bubble", "messageKinds");
        // The goal would be left out without a word.
        string goal = TutorialMilestoneUI.GetKeyByType(nextMilestoneType);
        if (nextMilestoneType != TutorialMilestoneType.None && !check.All<TextRecord>().Any(text => text.Name == goal))
            check.Mistake(
                $"nextMilestoneType: {nextMilestoneType} has no text in {nameof(TutorialMilestoneUI)}: \"{goal}\"",
                "nextMilestoneType"
            );
    }

    public string MessageOf(int message) =>
        (message < toWinner.Length && GameManager.Instance.Waking.HasWon ? toWinner : messages)[message].Name;

    public MessageKind KindOf(int message) =>
        message < messageKinds.Length ? messageKinds[message] : MessageKind.SpeechBubble;

    public enum MessageKind
    {
        SpeechBubble = 0,
        SystemMessage = 1,
    }
}
