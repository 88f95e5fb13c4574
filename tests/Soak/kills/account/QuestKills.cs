/*
 * Books what the server pays for quests and chests, and checks the device's and the server's
 * counts against it. Begin waits until purse and quests are ready; Play then reports random
 * progress, presses reward buttons and shifts the clock, under a planned power cut. Each request
 * passes through Books to Note, which files payments under the day named in the request. Compare
 * lets open answers arrive before it checks the gems and, if both sides are on the same day, the
 * quests claimed. The books are kept over all lives, so a payment repeated after a cut is still
 * noticed.
 */
using Engine;
using OutGame.Backend;

/// <summary>
/// A player does daily quests and takes their rewards over a bad line; the power fails at random moments, and days end.
/// Each quest and each chest must be paid once, and device and server must count the same.
/// </summary>
sealed class QuestKills(int kills, int claims, int seed) : PowerCuts(kills, seed)
{
    const int LongestLifeSeconds = 20,
        Gems = 300,
        GemsOfChest = 130;

    /// <summary>
    /// The functions that BadLine.Trouble is given to disturb: the three claims, the daily status
    /// and the progress reports.
    /// </summary>
    static readonly string[] _refused =
    [
        "questClaimReward",
        "questClaimAll",
        "questClaimMilestone",
        "questGetDailyStatus",
        "questReportProgress",
    ];

    /// <summary>
    /// Taken from the enum itself, so a new kind of quest is played without a change here.
    /// </summary>
    static readonly DailyQuestType[] _kinds = Enum.GetValues<DailyQuestType>();

    /// <summary>What the server has paid, each with its day.</summary>
    readonly HashSet<string> _paid = [];
    /// <summary>
    /// _gems and _paidTwice follow the server's answers, while _pressed follows what the device
    /// shows as claimed.
    /// </summary>
    int _paidTwice,
        _gems,
        _pressed;

    [Trial(
        "--quest-kills",
        "cuts the power while a player does quests and takes their rewards over a bad line and many "
            + "midnights, and checks that each is paid once"
    )]
    public static int Run(int kills = 5, int claims = 200, int seed = 1) => new QuestKills(kills, claims, seed).Try();

    /// <summary>
    /// The day is the part before the first space of each entry, so the days counted are those on
    /// which something was paid.
    /// </summary>
    protected override object Figures =>
        new
        {
            pressed = _pressed,
            days = _paid.Select(static paid => paid.Split(' ')[0]).Distinct().Count(),
            paid = _paid.Count,
            paidTwice = _paidTwice,
        };

    /// <summary>
    /// Cuts alone aren't enough: the claims seen on the device must also reach the number asked
    /// for.
    /// </summary>
    protected override bool HasDoneEnough => Device.Cuts >= Kills && _pressed >= claims;

    protected override bool IsCompared => Life % 5 == 0;

    protected override HttpMessageHandler WayTo(OwnServer server) => new Books(server, Note);

    protected override void Begin(GameDriver driver)
    {
        base.Begin(driver);
        driver.Find<GameManager>().SetState(GameManager.GameState.Camp);
        DailyQuestManager quests = driver.Find<DailyQuestManager>();
        Task begun = driver.Find<UserCurrencyManager>().InitializeCurrency();
        // The purse's task is started and not waited for by itself, since the quests get ready
        // during the same steps. Play needs both.
        Device.Until(() => begun.IsCompleted && quests.IsInitialized);
    }

    protected override void Play(GameDriver driver)
    {
        DailyQuestManager quests = driver.Find<DailyQuestManager>();
        Popups.Open<DailyQuestPopupUI>();
        Device.Step(120);
        DailyQuestUIController popup = Popups.Get<DailyQuestPopupUI>().Object.Get<DailyQuestUIController>();
        Device.CutAt(Chance.Next(1, 200));
        Device.Use(LongestLifeSeconds, () =>
        {
            if (Chance.Next(30) == 0)
                BadLine.Trouble(driver.Server, Chance, lost: 6, cut: 8, _refused);
            // Progress of 1 to 29 on a random kind is what makes quests claimable; without it
            // Press would soon find nothing to take.
            if (Chance.Next(20) == 0)
                quests.ReportProgress(_kinds[Chance.Next(_kinds.Length)], Chance.Next(1, 30));
            if (Chance.Next(25) == 0 && Popups.Get<RewardPopup>() is { IsOpen: true } gifts)
                gifts.Close();
            if (Chance.Next(10) == 0)
                Press(quests, popup);
            // This rare jump of 1 to 29 hours happens while the popup is open, so a day can end
            // between a press and its answer.
            if (Chance.Next(2000) == 0)
                Wall.Begin += TimeSpan.FromHours(Chance.Next(1, 30));
        });
        // After one life in three the clock moves on by 12 to 29 hours. From 24 on, a midnight is
        // surely passed; with fewer it depends on the hour.
        if (Chance.Next(3) == 0)
            Wall.Begin += TimeSpan.FromHours(Chance.Next(12, 30));
    }

    protected override void Compare(GameDriver driver)
    {
        // A claim still under way would make the two sides differ for a moment, so everything must
        // have settled first.
        Device.Until(static () => ServerView.KnowsAll);
        Device.Step(600);
        Wrong.Expect(_paidTwice == 0, $"{_paidTwice} rewards were paid again");
        DailyQuestManager quests = driver.Find<DailyQuestManager>();
        UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
        driver.Ask(_ => purse.SyncBalancesAsync(silent: true));
        int there = Device.Balance("StarGem");
        // Nothing is bought in this trial, so the balance is the first 300 gems plus all rewards:
        // 50 and 130 paid must give 480.
        Wrong.Expect(
            there == Gems + _gems,
            $"{there} gems on the server, and all that it has paid comes to {Gems + _gems}"
        );
        Wrong.Expect(
            (purse.StarGem, RewardSettlement.GetDisplayStarGem()) == (there, there),
            $"{purse.StarGem} gems on the device, {RewardSettlement.GetDisplayStarGem()} seen, and {there} on "
                + "the server"
        );
        QuestDailyStatusResponse today = driver.Ask(BackendClients.Quest.GetDailyStatusAsync);
        // If device and server name different days, their lists belong to different quests and
        // can't be compared. The checks on gems above have been made by then.
        if (today.currentDate != quests.CurrentDailyId)
            return;
        string[] claimed =
        [
            .. today.questEntries.Where(static quest => quest.claimed).Select(static quest => quest.questId).Order(),
        ];
        // Both lists are sorted because SequenceEqual minds the order, and the order of claiming
        // may differ between the two sides.
        Wrong.Expect(
            claimed.SequenceEqual(quests.ClaimedQuests.Order()) && today.milestoneClaimed == quests.MilestoneClaimed,
            $"{today.currentDate}: {string.Join(' ', quests.ClaimedQuests)} {quests.MilestoneClaimed} on the "
                + $"device, {string.Join(' ', claimed)} {today.milestoneClaimed} on the server"
        );
    }

    /// <summary>
    /// Counts claims that show on the device by the time the call returns, not the presses
    /// themselves. A press that changes nothing at once adds nothing to _pressed.
    /// </summary>
    void Press(DailyQuestManager quests, DailyQuestUIController popup)
    {
        int before = quests.ClaimedSelectedQuestCount;
        bool hadChest = quests.MilestoneClaimed;
        switch (Chance.Next(4))
        {
            case 0:
                popup.OnClaimAllClicked();
                break;
            case 1:
                popup.OnMilestoneRewardClicked();
                break;
            // Two of the four draws land here, so single quests are tried as often as the other
            // two buttons together.
            default:
                if (quests.GetClaimableQuests() is { Count: > 0 } done)
                    popup.OnQuestClaimRequested(done[Chance.Next(done.Count)]).Watch("a reward");
                break;
        }
        // The count of claimed quests can fall, for instance when a new day clears it; Max keeps
        // that from lowering _pressed.
        _pressed += Math.Max(0, quests.ClaimedSelectedQuestCount - before);
        if (quests.MilestoneClaimed && !hadChest)
            _pressed++;
    }

    void Note(Books.Entry entry)
    {
        // The prefix catches the claims for one quest, for all and for the chest, and all three
        // are read as the same kind of answer. Refused and idempotent ones are left out, as they
        // pay nothing new.
        if (
            !entry.Function.StartsWith("questClaim", StringComparison.Ordinal)
            || entry.Told<QuestClaimAllResponse>() is not { ok: true, idempotent: false } granted
        )
            return;
        QuestClaimRewardRequest wish = entry.Asked<QuestClaimRewardRequest>();
        // The day is the third part of the key, so "a:b:c" would give "c". It comes from the
        // request, so a claim sent before midnight and answered after it still counts for its own
        // day.
        string day = wish.idempotencyKey.Split(':')[2];
        int gems = granted
            .rewards.Where(static reward => reward.itemId == "StarGem")
            .Sum(static reward => reward.count);
        _gems += gems;
        // An answer for a single quest is booked under the quest that was asked for, the others
        // under the quests listed in the answer.
        List<string> paid = entry.Function == "questClaimReward" ? [wish.questId] : [.. granted.claimedQuests];
        // Quests alone never bring that much.
        if (gems >= GemsOfChest)
            paid.Add("chest");
        // The same quest may be paid again on another day, as the day is part of the entry. A
        // second payment on the same day makes Add return false and is counted.
        _paidTwice += paid.Count(one => !_paid.Add($"{day} {one}"));
    }
}
