using Engine;
using static MailService;

/// <summary>
/// A letter in the mailbox. A tap on the letter claims its gifts, and a tap on a gift explains it. Claimed letters can
/// still be read through a cover.
/// </summary>
public sealed class MailItemUI : Component
{
    const int LongestBody = 50;

    public required Text textSubject,
        textBody,
        textExpireTime;
    public required Box coverObject,
        layoutParent,
        stamps;
    public required Template slotPrefab;

    /// <summary>The colour of the remaining time when the letter expires within a day.</summary>
    public Color soon;

    /// <summary>The width of the body without gifts beside it, and the space that each gift takes.</summary>
    public float bodyWidth = 752,
        giftRoom = 116;

    /// <summary>
    /// How many gifts fit beside the text. If there are more, all lie below the text, with this many in a line, and the
    /// letter is taller.
    /// </summary>
    public int mostBeside = 3,
        inALine = 8;

    readonly List<RewardSlot> _slots = [];
    readonly List<Item> _gifts = [];
    readonly List<MailStamp> _stamps = [];

    /// <summary>Null if this row is opened alone, as a designer does to look at it.</summary>
    MailItem? _mail;
    Action<MailItem> _taken = null!; // Comes with the letter.
    TimeLeft? _left;

    public MailItem? GetMailData() => _mail;

    /// <summary>Null for a gift that this release doesn't know. Such gifts aren't shown.</summary>
    public static Item? ItemOf(string gift) =>
        AccountItems.ItemOf(gift) is { } item ? DataManager.Instance.ItemDB.GetItemByID((int)item) : null;

    /// <summary>The height of a row for this letter. Also works on the template of the row.</summary>
    public float HeightOf(float usual, MailItem mail)
    {
        int gifts = mail.attachments.Count(static gift => ItemOf(gift.type) is not null);
        return gifts <= mostBeside ? usual : usual + (gifts + inALine - 1) / inALine * giftRoom;
    }

    public void SetMailData(MailItem mail, Action<MailItem> taken)
    {
        _mail = mail;
        _taken = taken;
        textSubject.WriteBy(() => MailTexts.SubjectOf(mail));
        textBody.WriteBy(() =>
            Shorten(
                string.IsNullOrEmpty(mail.body) ? Game.Of<Texts>().Get("UI_Mail_NoContent") : MailTexts.BodyOf(mail)
            )
        );
        coverObject.Object.IsOn = mail.claimed;
        Object.Need<Button>().isPressable = !mail.claimed;
        MailStamp? fitting = _stamps.Find(stamp => stamp.Fits(mail.id));
        foreach (MailStamp stamp in _stamps)
            stamp.Object.IsOn = stamp == fitting;
        UpdateRewardSlots(mail);
        UpdateExpireTime();
    }

    protected override void Created()
    {
        stamps.Object.GetAllInChildren(_stamps, alsoInactive: true);
        Object.Need<Button>().Authored += () =>
        {
            if (_mail is { } mail)
                _taken(mail);
        };
    }

    protected override void Update() => UpdateExpireTime();

    static string Shorten(string text)
    {
        const string More = "...";
        if (text.Length <= LongestBody)
            return text;
        int end = LongestBody - More.Length;
        // Never cuts a surrogate pair.
        return text[..(char.IsHighSurrogate(text[end - 1]) ? end - 1 : end)] + More;
    }

    /// <summary>
    /// Shows the time until the letter expires, if it has changed. It runs on while the game is paused behind the
    /// mailbox.
    /// </summary>
    void UpdateExpireTime()
    {
        if (_mail is not { } mail)
            return;
        long ms = mail.expiresAt * 1000 - DailyResetPolicy.NowUtcMs;
        TimeLeft? left = mail.expiresAt <= 0 ? null : new(ms);
        if (left == _left)
            return;
        _left = left;
        if (left is not { } known)
            textExpireTime.Value = "";
        else if (known.IsOver)
            textExpireTime.Show("UI_Expired_Name");
        else
            textExpireTime.Show("time.clock", known);
        textExpireTime.color = left is not null && ms <= GameDays.DayMs ? soon : null;
    }

    void UpdateRewardSlots(MailItem mail)
    {
        int shown = 0;
        _gifts.Clear();
        foreach (MailAttachment gift in mail.attachments)
        {
            if (ItemOf(gift.type) is not { } item)
                continue;
            _gifts.Add(item);
            if (shown == _slots.Count)
                AddSlot();
            _slots[shown++].Show(item.itemIcon, AnimatedCurrencyDisplay.FormatCount(gift.amount));
        }
        for (int i = 0; i < _slots.Count; i++)
            _slots[i].Object.IsOn = i < shown;
        bool areBeside = shown <= mostBeside;
        layoutParent.Object.Need<GridLayout>().columns = areBeside ? mostBeside : inALine;
        textBody.Object.Need<Box>().size.X = bodyWidth - (areBeside ? giftRoom * shown : 0);
    }

    void AddSlot()
    {
        int place = _slots.Count;
        SceneObject made = slotPrefab.Copy(layoutParent.Object);
        _slots.Add(made.Need<RewardSlot>());
        made.Add(new Button()).Authored += () =>
            PopupCanvasManager.Instance.OpenItemSubPopup(_gifts[place], made.Get<Box>());
    }
}
