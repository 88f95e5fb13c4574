/// <summary>Asks how far the account came in a chapter of waves.</summary>
public sealed class WaveModeProgressRequest
{
    public string chapterId = "";
}

public class WaveModeProgressResponse
{
    public bool ok;
    public bool unlocked;
    public WaveModeChapterProgress? progress;
}
