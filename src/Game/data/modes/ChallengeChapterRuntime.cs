/// <summary>The chapter of a classic run: the old one, or one with segments of its own.</summary>
public static partial class ChallengeChapterRuntime
{
    public const string LegacyChapterId = "classic_001";
    public const int DefaultSegmentCount = 4;

    public static bool IsAdditionalChapterId(string? chapterId) => !string.IsNullOrWhiteSpace(chapterId) && chapterId.Trim() != LegacyChapterId;
    public static bool IsAdditionalChapter(ClassicRunState? state) => IsAdditionalChapterId(state?.chapterId);
    public static int GetSegmentCount(ClassicRunState? state) => state?.selectedStages is { Count: > 0 } stages ? stages.Count : DefaultSegmentCount;
}
