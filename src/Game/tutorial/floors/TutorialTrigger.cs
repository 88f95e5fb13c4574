/// <summary>
/// A cell on which a lesson begins when the hero steps there. If it can't begin then, it waits for his next step there.
/// </summary>
public sealed class TutorialTrigger : GridCover
{
    public TutorialStepType tutorialType;
    public bool oneTimeOnly = true;
    public int startStepIndex;

    bool _triggered;

    public override void OnCharacterEnter(Character character)
    {
        if ((_triggered && oneTimeOnly) || character is not Player hero)
            return;
        if (TutorialManager.Instance.StartTutorialSequence(tutorialType, hero.Object, startStepIndex))
            _triggered = true;
    }

    public override void OnCharacterLeave(Character character) { }
}
