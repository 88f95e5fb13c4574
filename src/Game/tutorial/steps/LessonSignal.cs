/// <summary>
/// What a lesson can wait for on the floors that teach. Whatever happens there tells it by
/// <see cref="TutorialManager.NotifyTutorialSignal(LessonSignal)"/>. Other listeners know the words, so they stay.
/// </summary>
public enum LessonSignal
{
    BoxTutoBreak,
    GhoulTutoAttackHit,
    GhoulTutoAttackDead,
    GhoulTutoSkillDead,
    PickaxeUsed,
}
