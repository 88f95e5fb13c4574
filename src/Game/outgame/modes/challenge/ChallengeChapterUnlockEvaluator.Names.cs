/// <summary>A name that others use for <see cref="ModeUnlocks.IsMet"/>.</summary>
public static class ChallengeChapterUnlockEvaluator
{
    public static bool IsUnlocked(ChallengeChapterDefinition? definition) =>
        ModeUnlocks.IsMet(definition?.UnlockCondition);
}
