using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.Boot;
using static MailService;

/// <summary>
/// The mailbox. Its owl says how many letters can still be claimed, or why there are none, as the <see cref="Faces"/>
/// show it.
/// </summary>
public sealed class PostPopupUI : PopupUI
{
    public required Rows mailListContentParent;
    public required Faces faces;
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

    /// <summary>All letters, also the deleted ones, which come back if the server doesn't answer.</summary>
    List<MailItem> _letters = [];
    List<MailItem> _inbox = [];

    /// <summary>Letters that were claimed before the mailbox was opened. Null until the letters are there.</summary>
    HashSet<string>? _claimedBefore;

    public PostPopupUI() => _reading = new(ReadAnew);

    MailClaims Claims => field ??= Game.Own<MailClaims>();

    /// <summary>The letters in the order in which they are shown.</summary>
    public IReadOnlyList<MailItem> Inbox => _inbox;

    public void OnMailClaimed(MailItem mail) => Claims.Take(mail);

    public void OnClickClaimAll() => Claims.TakeAll(_inbox);

    /// <summary>Claimed letters disappear at once.</summary>
    public void OnClickDeleteRead()
    {
        if (_inbox.Exists(IsRead))
            ThrowAway([.. _inbox.Where(IsRead).Select(static mail => mail.id)]).Watch("throwing letters away");
    }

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
        faces.Turned += RefreshMailListUI;
        ClaimPendingOverlay.OnChanged += OnPendingOverlayChanged;
        Claims.Changed += RefreshMailListUI;
    }

    protected override void Disabled()
    {
        faces.Turned -= RefreshMailListUI;
        ClaimPendingOverlay.OnChanged -= OnPendingOverlayChanged;
        Claims.Changed -= RefreshMailListUI;
        base.Disabled();
    }

    protected override void OnOpen()
    {
        _claimedBefore = null;
        if (PreloadSessionCache.Instance.MailInbox is { } known)
        {
            Take(known);
            ReportView();
        }
        else
            Ask();
        // The mailbox hears of its faces only once it is active.
        RefreshMailListUI();
    }

    protected override void Shown()
    {
        // Those that are there already were read before the mailbox was opened.
        if (faces.Shown == ListFace.None)
            _reading.Ask().Watch("reading the mailbox");
    }

    /// <summary>Whether the letter can be deleted. Not so while its claim still waits for the server.</summary>
    static bool IsRead(MailItem mail) =>
        mail.claimed && !ClaimPendingOverlay.HasPendingMailSingle(AuthRuntimeContext.Uid, mail.id);

    async Task ThrowAway(List<string> letters)
    {
        // Until the server has answered, a new list may still contain them.
        _thrown.UnionWith(letters);
        PreloadSessionCache.Instance.ConsumeMailInbox();
        RefreshMailListUI();
        bool isDone = await Delete(letters) is not null;
        if (isDone)
            _letters = _letters.FindAll(mail => !letters.Contains(mail.id));
        _thrown.ExceptWith(letters);
        RefreshMailListUI();
        if (!isDone && IsAlive)
            Refusals.Tell();
    }

    void OnPendingOverlayChanged() => _reading.Ask().Watch("reading the mailbox");

    void Ask()
    {
        _letters = [];
        Task<int> news = SyncGlobalMailsAsync(forceRefresh: false);
        faces.Ask(
            mailListContentParent,
            static _ => GetInboxAsync(forceRefresh: false),
            letters =>
            {
                Take(letters);
                ReportView();
                ReadIfMore(news).Watch("reading the mailbox");
            }
        );
    }

    async Task ReadIfMore(Task<int> news)
    {
        if (await news > 0)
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
        _claimedBefore ??= [.. letters.Where(static mail => mail.claimed).Select(static mail => mail.id)];
        // Claimed letters come last. One that is claimed now keeps its place, so nothing moves away under the finger.
        _letters = [.. letters.OrderBy(mail => _claimedBefore.Contains(mail.id))];
        faces.Show(ListFace.None);
    }

    void RefreshMailListUI()
    {
        if (!IsAlive)
            return;
        _inbox = _letters.FindAll(mail => !_thrown.Contains(mail.id));
        mailListContentParent.Show(_inbox, (MailItemUI row, MailItem mail) => row.SetMailData(mail, OnMailClaimed));
        int open = _inbox.Count(static mail => !mail.claimed);
        bool isThere = faces.Shown == ListFace.None,
            isReady = isThere && !Claims.IsAsking;
        emptyMailText.Show(
            faces.Shown switch
            {
                ListFace.Waiting => "UI_Mail_Fetching",
                ListFace.None when open > 0 => open == 1 ? "mail.one" : "mail.waiting",
                ListFace.None => "UI_Mail_Empty",
                _ => "mail_inbox_load_failed",
            },
            open
        );
        claimAllButton.isPressable = isReady && open > 0;
        deleteReadButton.isPressable = isReady && _inbox.Exists(IsRead);
        tidy.Object.IsOn = open < _inbox.Count;
        nothing.Object.IsOn = _inbox.Count == 0 && isThere;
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
