/// <summary>What the makers of the game want to tell everybody now.</summary>
public sealed class NoticeListResponse
{
    public bool ok;
    public List<NoticeBackendEntry> notices = [];
}

public sealed class NoticeBackendEntry
{
    public string noticeId = "";
    public string titleKey = "";
    public string contentKey = "";
    public string startDate = "";
    public string endDate = "";
    public long startAtMs;
    public long endAtMs;
    public int priority;

    /// <summary>In seconds.</summary>
    public float autoCloseDuration;
    public string iconUrl = "";
    public string releaseChannel = "";
}
