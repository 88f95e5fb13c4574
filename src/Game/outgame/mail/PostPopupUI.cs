using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.Boot;
using static MailService;

/// <summary>
/// The mailbox. Its owl says how many letters can still be claimed, or that the letters are being read, could not be
/// read, or that there are none.
/// </summary>
public sealed class PostPopupUI : PopupUI
{
    public required Rows mailListContentParent;
    public required Text emptyMailText;
    public required Button claimAllButton,
        deleteReadButton;

    /// <summary>
    /// The first is shown while there are claimed letters to delete, the second while there is no letter.
    /// </summary>
    public required Box tidy,
        nothing;

    readonly OnceMore _reading;

    /// <summary>Letters that the player has deleted, until the server has answered.</summary>
    readonly HashSet<string> _thrown = [];
    List<MailItem> _inbox = [];

    /// <summary>Letters that were claimed before the mailbox was opened. Null until the letters are there.</summary>
    HashSet<string>? _claimedBefore;
    ListFace _face;

    /// <summary>
    /// Whether the mailbox shows letters that were read before it was opened, and so has to read them again.
    /// </summary>
    bool _isPreloaded;

    public PostPopupUI() => _reading = new(ReadAnew);

    MailClaims Claims => field ??= Game.Own<MailClaims>();

    /// <summary>The letters in the order in which they are shown.</summary>
    public IReadOnlyList<MailItem> Inbox => _inbox;

    public void OnMailClaimed(MailItem mail)
    {
        if (!ClaimUiGate.IsBusy)
            Claims.Take(mail);
    }

    public void OnClickClaimAll()
    {
        if (!ClaimUiGate.IsBusy)
            Claims.TakeAll(_inbox);
    }

    /// <summary>
    /// Claimed letters disappear at once. If the server doesn't delete one, it comes back with the next list.
    /// </summary>
    public void OnClickDeleteRead() =>
        ThrowAway([.. _inbox.Where(IsRead).Select(static mail => mail.id)]).Watch("throwing letters away");

    protected override void Created()
    {
        base.Created();
        claimAllButton.Authored += OnClickClaimAll;
        deleteReadButton.Authored += OnClickDeleteRead;
        Template row = mailListContentParent.row;
        MailItemUI letter = row.Need<MailItemUI>();
        float usual = row.Need<Box>().size.Y;
        mailListContentParent.HeightOf = record => letter.HeightOf(usual, _inbox[record]);
    }

    protected override void Enabled()
    {
        base.Enabled();
        ClaimPendingOverlay.OnChanged += OnPendingOverlayChanged;
        Claims.Changed += RefreshMailListUI;
    }

    protected override void Disabled()
    {
        ClaimPendingOverlay.OnChanged -= OnPendingOverlayChanged;
        Claims.Changed -= RefreshMailListUI;
        base.Disabled();
    }

    protected override void OnOpen() => Load().Watch("opening the mailbox");

    protected override void Shown()
    {
        if (_isPreloaded)
            _reading.Ask().Watch("reading the mailbox");
    }

    /// <summary>Whether the letter can be deleted. Not so while its claim still waits for the server.</summary>
    static bool IsRead(MailItem mail) =>
        mail.claimed && !ClaimPendingOverlay.HasPendingMailSingle(AuthRuntimeContext.Uid, mail.id);

    async Task ThrowAway(List<string> letters)
    {
        // Until the server has answered, a new list may still contain them.
        _thrown.UnionWith(letters);
        _inbox = _inbox.FindAll(mail => !_thrown.Contains(mail.id));
        PreloadSessionCache.Instance.ConsumeMailInbox();
        RefreshMailListUI();
        await DeleteMailsAsync(letters);
        _thrown.ExceptWith(letters);
    }

    void OnPendingOverlayChanged() => _reading.Ask().Watch("reading the mailbox");

    async Task Load()
    {
        _isPreloaded = false;
        _claimedBefore = null;
        if (PreloadSessionCache.Instance.MailInbox is { } known)
        {
            Take(known);
            ReportView();
            _isPreloaded = true;
            return;
        }
        _face = ListFace.Waiting;
        _inbox = [];
        RefreshMailListUI();
        Task<int> sync = SyncGlobalMailsAsync(forceRefresh: false);
        ServerAnswer<List<MailItem>> letters = await BackendClient.Ask(GetInboxAsync(forceRefresh: false));
        if (letters.Granted is not { } told)
        {
            _face = ListFace.Failed;
            RefreshMailListUI();
            if (IsOpen)
                PopupCanvasManager.Instance.ShowSystemMessageType2(
                    "mail_inbox_load_failed",
                    SystemMessages.UsualSeconds
                );
            return;
        }
        Take(told);
        ReportView();
        int news = await sync;
        if (news > 0)
            await _reading.Ask();
    }

    /// <summary>If the server doesn't answer, the list stays as it is.</summary>
    async Task ReadAnew()
    {
        ServerAnswer<List<MailItem>> told = await BackendClient.Ask(GetInboxAsync(forceRefresh: true));
        if (told.Granted is not { } letters)
            return;
        PreloadSessionCache.Instance.MailInbox = letters;
        Take(letters);
    }

    void Take(List<MailItem> letters)
    {
        Claims.Mark(letters);
        _face = ListFace.None;
        _claimedBefore ??= [.. letters.Where(static mail => mail.claimed).Select(static mail => mail.id)];
        // Claimed letters come last. One that is claimed now keeps its place, so nothing moves away under the finger.
        _inbox =
        [
            .. letters.Where(mail => !_thrown.Contains(mail.id)).OrderBy(mail => _claimedBefore.Contains(mail.id)),
        ];
        RefreshMailListUI();
    }

    void RefreshMailListUI()
    {
        if (!IsAlive)
            return;
        mailListContentParent.Show(_inbox, (MailItemUI row, MailItem mail) => row.SetMailData(mail, OnMailClaimed));
        int open = _inbox.Count(static mail => !mail.claimed);
        if (_face == ListFace.Waiting)
            emptyMailText.Show("UI_Mail_Fetching");
        else if (_face == ListFace.Failed)
            emptyMailText.Show("mail_inbox_load_failed");
        else
            emptyMailText.Show(
                open switch
                {
                    0 => "UI_Mail_Empty",
                    1 => "mail.one",
                    _ => "mail.waiting",
                },
                open
            );
        bool isThere = _face == ListFace.None,
            isReady = isThere && !Claims.IsAsking;
        claimAllButton.isPressable = isReady && open > 0;
        deleteReadButton.isPressable = isReady && _inbox.Exists(IsRead);
        tidy.Object.IsOn = open < _inbox.Count;
        nothing.Object.IsOn = _inbox.Count == 0 && _face != ListFace.Waiting;
        if (isThere)
            FixedCanvasManager.InstanceOrNone?.SetPostRedDotVisible(open > 0);
    }

    void ReportView()
    {
        RetentionTelemetry.ReportContent(RtContent.Mail, RtContentPhase.Opened, dedup: RtDedup.Visit);
        RetentionTelemetry.ReportReward(
            RtRewardSource.Mail,
            "inbox",
            RtRewardPhase.Viewed,
            claimableCount: _inbox.Count(static mail => !mail.claimed && mail.attachments.Count > 0),
            resourceId: null,
            amount: null,
            nextResetAtMs: null,
            RtAuthority.ServerSnapshot,
            RtDedup.Visit
        );
    }
}
