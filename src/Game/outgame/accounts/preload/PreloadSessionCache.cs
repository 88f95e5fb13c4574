using Engine;
using OutGame.Auth;
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>Answers that the server has given beside the game, so that the camp needn't ask.</summary>
public sealed partial class PreloadSessionCache : IForgetsAccount
{
    public static PreloadSessionCache Instance => Game.Own<PreloadSessionCache>();

    /// <summary>
    /// The seasons with a gift to take, in the order in which the camp opens them by itself. Null while the server
    /// hasn't said.
    /// </summary>
    public List<DailyService.DailyGiftStatus>? DailyGifts { get; set; }

    /// <summary>The mailbox puts newer answers here, too. Null when a letter has come or gone.</summary>
    public List<MailService.MailItem>? MailInbox { get; set; }

    public bool HasMailInbox => MailInbox is not null;

    /// <inheritdoc cref="IGachaBackendClient.KnownDimensionConfig"/>
    public GachaDimensionSummonConfigResponse? GachaDimensionConfig
    {
        get => BackendClients.Gacha.KnownDimensionConfig;
        set => BackendClients.Gacha.KnownDimensionConfig = value;
    }

    /// <inheritdoc cref="FirebaseNoticeBackendClient.Known"/>
    public List<NoticeBackendEntry>? NoticeList
    {
        get => BackendClients.Notice.Known;
        set => BackendClients.Notice.Known = value;
    }

    /// <summary>Called before everything is asked anew, and when another account plays.</summary>
    public void Clear()
    {
        DailyGifts = null;
        ConsumeMailInbox();
        GachaDimensionConfig = null;
        NoticeList = null;
    }

    void IForgetsAccount.ForgetAccount() => Clear();

    public void ConsumeMailInbox() => MailInbox = null;
}
