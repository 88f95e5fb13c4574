using Engine;
using OutGame.Backend;
using OutGame.Boot;

/// <summary>News of a test's own, in place of those that the server has.</summary>
public static class FreshNews
{
    /// <summary>From now on these are the server's news. The game has to ask for them.</summary>
    public static void Publish(this GameDriver driver, params string[] ids)
    {
        PreloadSessionCache.Instance.NoticeList = null;
        string told = Game.Own<WireJson>()
            .Write(new NoticeListResponse { ok = true, notices = [.. ids.Select(static id => Of(id))] });
        driver.Server.Instead = new Dictionary<string, string>
        {
            ["noticeListActive"] = $$"""{"ok":true,"data":{{told}}}""",
        };
    }

    /// <summary>The board has room for three of them.</summary>
    public static void PublishFive(this GameDriver driver) => driver.Publish("one", "two", "three", "four", "five");

    public static NoticeBackendEntry Of(string id, long endAtMs = long.MaxValue) =>
        new()
        {
            noticeId = id,
            titleKey = id,
            startAtMs = 1,
            endAtMs = endAtMs,
            autoCloseDuration = 8,
        };
}
