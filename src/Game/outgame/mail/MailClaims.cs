using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;
using static MailService;

/// <summary>
/// Claims the gifts in letters, in one of two ways. Usually the player is shown his gifts at once, and the claim waits
/// in the queue for the server. Letters that the queue doesn't take, such as expired ones, are claimed directly: then
/// the player sees the gifts when the server has answered.
/// </summary>
public sealed class MailClaims
{
    /// <summary>How many letters are claimed directly at the same time.</summary>
    const int MostAsked = 4;
    const float WheelAfterSeconds = 0.35f;
    const string Failed = "mail_claim_failed";

    /// <summary>Letters that are being claimed directly.</summary>
    readonly HashSet<string> _asked = [];

    /// <summary>
    /// Letters whose gifts the player was shown, until a list from the server says whether they were paid.
    /// </summary>
    readonly Dictionary<string, MailItem> _promised = [];

    /// <summary>A letter was claimed, or has turned out not to be.</summary>
    public event Action? Changed;

    /// <summary>Whether a letter is being claimed directly.</summary>
    public bool IsAsking => _asked.Count > 0;

    public void Take(MailItem letter) => Take([letter], letter.id).Watch("claiming a letter");

    /// <summary>Claims all of these letters that aren't claimed yet.</summary>
    public void TakeAll(IEnumerable<MailItem> letters) => Take(letters, "all").Watch("claiming letters");

    /// <summary>
    /// Called with a new list from the server. Marks the letters as claimed whose claim still waits in the queue, and
    /// tells the player if the server has refused a gift that he was shown.
    /// </summary>
    public void Mark(List<MailItem> letters)
    {
        foreach (MailItem mail in letters)
            if (!mail.claimed && ClaimPendingOverlay.HasPendingMailSingle(AuthRuntimeContext.Uid, mail.id))
                mail.claimed = true;
        bool isBroken = false;
        foreach ((string id, MailItem shown) in _promised.ToList())
        {
            if (ClaimPendingOverlay.HasPendingMailSingle(AuthRuntimeContext.Uid, id) || _asked.Contains(id))
                continue;
            _promised.Remove(id);
            isBroken |= letters.Find(mail => mail.id == id) is { } told ? !told.claimed : HasExpired(shown);
        }
        if (isBroken)
            Refusals.TellUnclaimed(sentence: Failed);
    }

    /// <summary>Forgets everything, since another account plays from now on.</summary>
    public void Forget()
    {
        _asked.Clear();
        _promised.Clear();
    }

    /// <summary>Whether one of these gifts will appear in the player's collection.</summary>
    internal static bool HasCollected(IEnumerable<MailAttachment?> gifts) =>
        gifts.Any(static gift =>
            gift is { amount: > 0 }
            && AccountItems.Find(gift.type) is { } known
            && known.Place is not (ItemPlace.Run or ItemPlace.Pass)
            // The coins of an event aren't counted there.
            && known is not { Place: ItemPlace.Bag, Count: null }
        );

    /// <summary>Shows a mark on the collection, because something new is in it.</summary>
    internal static void MarkCollection() => SaveLoadDataManager.Instance.MarkPendingCollectionInventoryPin();

    /// <param name="what">Names the claim for the telemetry: a letter's id, or "all".</param>
    async Task Take(IEnumerable<MailItem> letters, string what)
    {
        List<MailItem> open = [.. letters.Where(mail => !mail.claimed && !_asked.Contains(mail.id))],
            sure = open.FindAll(CanBePromised);
        if (sure.Count > 0)
            await Promise(sure, what);
        else if (open.Count > 0)
            await Ask(open);
    }

    /// <summary>
    /// Only the server knows whether it still pays for an expired letter, and what became of a claim that has waited in
    /// the queue since an earlier start of the game.
    /// </summary>
    static bool CanBePromised(MailItem mail) =>
        !HasExpired(mail)
        && !DurableOutboundQueue.HasPending(
            AuthRuntimeContext.Uid,
            QueueItemType.MailClaimSingle,
            MailClaimMessage.KeyOf(mail.id)
        );

    static bool HasExpired(MailItem mail) => mail.expiresAt > 0 && mail.expiresAt <= DailyResetPolicy.NowUtcMs / 1000;

    /// <summary>Shows the gifts at once.</summary>
    async Task Promise(List<MailItem> letters, string what)
    {
        List<QueueItem> claims =
        [
            .. letters.Select(static mail => MailClaimMessage.Of(AuthRuntimeContext.Uid, mail.id, Preview(mail))),
        ];
        bool isTaken = await RewardClaim.AtOnce(
            claims,
            GiftsIn(letters),
            MarkTaken,
            () => WereHad(letters),
            failure: FailureOf(letters),
            // On a full disk each letter was sent by itself.
            paid: () => GiftsIn(letters.Where((_, place) => ClaimPendingOverlay.Claims.IsPaid(claims[place])))
        );
        if (isTaken)
            return;
        foreach ((MailItem mail, QueueItem claim) in letters.Zip(claims))
        {
            _promised.Remove(mail.id);
            mail.claimed = ClaimPendingOverlay.Claims.IsPaid(claim);
        }
        Changed.Tell("mail");

        void MarkTaken()
        {
            foreach (MailItem mail in letters)
            {
                _promised[mail.id] = mail;
                mail.claimed = true;
            }
            ReportStart(letters, what);
            if (letters.Exists(static mail => HasCollected(mail.attachments)))
                MarkCollection();
            Changed.Tell("mail");
        }
    }

    static List<RewardPopup.RewardItemData> GiftsIn(IEnumerable<MailItem> letters) =>
        GrantedThings.Of(
            letters
                .SelectMany(static mail => mail.attachments)
                .Select(static gift => new RewardSettlement.Entry(gift.type, gift.amount))
        );

    /// <summary>Of several letters, some may have been claimed.</summary>
    static string FailureOf(List<MailItem> letters) => letters.Count == 1 ? Failed : "mail_claim_failed_retry";

    static void ReportStart(List<MailItem> letters, string what)
    {
        bool isOne = what == letters[0].id;
        RetentionTelemetry.ReportReward(
            RtRewardSource.Mail,
            what,
            RtRewardPhase.ClaimStarted,
            claimableCount: isOne ? letters[0].attachments.Count : letters.Count,
            resourceId: null,
            amount: null,
            nextResetAtMs: null,
            RtAuthority.ClientObserved,
            isOne ? RtDedup.Session : RtDedup.None,
            AuthRuntimeContext.Uid
        );
    }

    /// <summary>Asks the server whether all of these letters were already claimed, on another device.</summary>
    static async Task<bool> WereHad(List<MailItem> letters)
    {
        ServerAnswer<List<MailItem>> told = await BackendClient.Ask(GetInboxAsync(forceRefresh: true));
        return told.Granted is { } inbox
            && letters.TrueForAll(one => inbox.Find(mail => mail.id == one.id) is null or { claimed: true });
    }

    /// <summary>Claims letters directly, and shows the gifts that the server has paid.</summary>
    async Task Ask(List<MailItem> letters)
    {
        _asked.UnionWith(letters.Select(static mail => mail.id));
        Changed.Tell("mail");
        List<RewardSettlement.Entry> given = [];
        try
        {
            using var wait = new SlowWait(WheelAfterSeconds);
            foreach (MailItem[] some in letters.Chunk(MostAsked))
            {
                ClaimResponse[] answers = await Task.WhenAll(some.Select(static mail => ClaimAsync(mail.id)));
                foreach ((MailItem mail, ClaimResponse answer) in some.Zip(answers))
                    given.AddRange(Close(mail, answer));
            }
        }
        finally
        {
            foreach (MailItem mail in letters)
                _asked.Remove(mail.id);
            Changed.Tell("mail");
        }
        if (letters.Exists(static mail => !mail.claimed))
            Refusals.TellUnclaimed(sentence: FailureOf(letters));
        PopupCanvasManager.Instance.OpenRewardPopup(GrantedThings.Of(given));
    }

    /// <summary>Marks the letter as claimed, unless the server has refused.</summary>
    /// <returns>What the server has given.</returns>
    static List<RewardSettlement.Entry> Close(MailItem mail, ClaimResponse answer)
    {
        mail.claimed = answer.ok || string.Equals(answer.reason, "Already claimed", StringComparison.OrdinalIgnoreCase);
        if (!answer.ok)
            return [];
        if (HasCollected(mail.attachments))
            MarkCollection();
        return RewardSettlement.From(answer.rewards);
    }

    /// <summary>The gifts that the purse shows until the server has answered. Only star gems are shown there.</summary>
    static List<QuestRewardEntryFb> Preview(MailItem mail) =>
        [
            .. mail
                .attachments.Where(static gift => AccountItems.ItemOf(gift.type) == ItemIDType.StarGem)
                .Select(static gift => new QuestRewardEntryFb { itemId = "StarGem", count = gift.amount }),
        ];
}
