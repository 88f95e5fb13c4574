using Engine;

namespace OutGame.Boot;

/// <summary>What the title has asked the server, so that the camp needn't.</summary>
public sealed class PreloadSessionCache
{
    public static PreloadSessionCache Instance => Game.Own<PreloadSessionCache>();

    public DailyService.DailyGiftStatus? DailyGiftStatus { get; set; }

    /// <summary>Null while nobody has decided it.</summary>
    public bool? DailyGiftShouldAutoOpen { get; set; }

    /// <summary>The second board, for those who are new.</summary>
    public DailyService.DailyGiftStatus? DailyGiftDudiStatus { get; set; }

    /// <summary>Also what the mailbox has read since; null when a letter has come or gone.</summary>
    public List<MailService.MailItem>? MailInbox { get; set; }

    public bool HasMailInbox => MailInbox is not null;

    /// <summary>The boards of prizes; also what was read since.</summary>
    public GachaDimensionSummonConfigResponse? GachaDimensionConfig { get; set; }

    /// <summary>The news; also what was read since. Null until they are known.</summary>
    public List<NoticeBackendEntry>? NoticeList { get; set; }

    /// <summary>All is asked anew, or another account plays.</summary>
    public void Clear()
    {
        ConsumeDailyGiftStatus();
        ConsumeMailInbox();
        DailyGiftDudiStatus = null;
        GachaDimensionConfig = null;
        NoticeList = null;
    }

    public void ConsumeMailInbox() => MailInbox = null;

    public void ConsumeDailyGiftStatus()
    {
        DailyGiftStatus = null;
        DailyGiftShouldAutoOpen = null;
    }
}
