/// <summary>Counts a cleared chapter.</summary>
public sealed class ProgressRecordChapterClearRequest
{
    public int chapterIndex;
    public string runId = "";
    /// <summary>
    /// Repeat a request with the same key, so that the server can recognise one clear instead of
    /// counting two.
    /// </summary>
    public string idempotencyKey = "";
}

public sealed class ProgressRecordChapterClearResponse
{
    public bool ok;
    public int chapterClearCount;
    public int highestChapterCleared;
    public string etag = "";
    public bool idempotent;
}
