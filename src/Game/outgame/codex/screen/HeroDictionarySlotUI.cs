/*
 * Setup derives what the row shows from the entry, the save and HeroClaims, so calling it again
 * refreshes the row. It decides which claim and reading buttons are in sight, and last of all asks
 * HeroClaims whether a celebration is due. The buttons are wired in Created but look up Entry and
 * _book only when pressed, so Setup must have run before the first press.
 */
using Engine;

/// <summary>
/// A row of the book: heroes who belong together, what their story gives, and how far the player has come with it.
/// </summary>
public sealed class HeroDictionarySlotUI : Component
{
    const float StampSeconds = 0.3f,
        StampFrom = 2;

    public required CodexPicture stage;
    public required Text title,
        stat,
        gemCount,
        infoLabel;
    public required Image statIcon;
    public required Box done,
        gems,
        pin,
        how;
    public required Button claim,
        claimLater,
        info;
    public required Picture health,
        attack,
        critical,
        criticalDamage,
        boss,
        other;

    BlessDictionaryPopupUI _book = null!; // Setup comes before anybody sees a row.

    public HeroDictionaryEntry Entry { get; private set; } = null!; // As above.
    public bool AreAllRequirementsMet { get; private set; }
    public bool IsCompleted { get; private set; }

    public void Setup(HeroDictionaryEntry entry, BlessDictionaryPopupUI book)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        Entry = entry;
        _book = book;
        AreAllRequirementsMet = CodexNews.AreMet(save.Server, entry);
        IsCompleted = save.IsHeroDictionaryCompleted(entry.id);
        bool isWaiting = Game.Own<HeroClaims>().IsWaiting(entry),
            canClaim = CodexNews.CanClaim(entry),
            isFirst = book.heroPage.IsFirstToClaim(entry),
            isRead = save.IsHeroDictionaryStoryRead(entry.id);
        stage.Show(entry);
        title.Show(entry.localizedTitle.Name);
        ShowStat(entry.statReward);
        // Without the plus it would look like a price.
        gemCount.Value = $"+{AnimatedCurrencyDisplay.FormatNumber(entry.shineCrystalReward)}";
        done.Object.IsOn = IsCompleted;
        gems.Object.IsOn = !IsCompleted;
        // This button and claimLater share canClaim between them, so at most one is on: the first
        // row to claim gets this one, the others get claimLater, and without a claim both are off.
        claim.Object.IsOn = canClaim && isFirst;
        // While HeroClaims waits on this entry, a button in sight can't be pressed again.
        claim.isPressable = !isWaiting;
        claimLater.Object.IsOn = canClaim && !isFirst;
        claimLater.isPressable = !isWaiting;
        info.Object.IsOn = IsCompleted && entry.hasStory;
        infoLabel.Show(isRead ? "codex.again" : "codex.read");
        bool isClaimNews = canClaim && !isWaiting && !isFirst,
            isStoryNews = info.Object.IsOn && !isRead;
        // The first row to claim gets no pin for its claim, and neither does a claim that is
        // waiting. An unread story pins the row only once it is completed.
        pin.Object.IsOn = isClaimNews || isStoryNews;
        how.Object.IsOn = !IsCompleted && !AreAllRequirementsMet;
        if (Game.Own<HeroClaims>().TryBeginCelebration(entry))
            Celebrate();
    }

    protected override void Created()
    {
        claim.Authored += Claim;
        claimLater.Authored += Claim;
        info.Authored += () => _book.ShowHeroStory(Entry);
    }

    void Celebrate()
    {
        stage.Flare();
        // A stamp that is still shrinking would write the same scale as the new one, which starts
        // over at 2 and ends at 1.
        Game.Tweens.Kill(done.Object);
        done.Object.LocalScale = new(StampFrom);
        done.Object.ScaleTo(1, StampSeconds).With(Ease.OutBack);
    }

    void Claim() => Game.Own<HeroClaims>().Take(Entry).Watch("claiming the reward of a story");

    void ShowStat(HeroDictionaryStatReward reward)
    {
        // An amount of 0 or less hides both icon and text, though they are still filled in below.
        statIcon.Object.IsOn = reward.amount > 0;
        stat.Object.IsOn = reward.amount > 0;
        statIcon.picture = reward.statType switch
        {
            StatType.Hp => health,
            StatType.Attack => attack,
            StatType.CriticalRate => critical,
            StatType.CriticalDamage => criticalDamage,
            StatType.BossDamage => boss,
            _ => other,
        };
        // Trailing zeros are dropped, so 2.50 becomes 2.5 and 5 stays 5. The number is fixed here,
        // while the delegate reads the reward text whenever it runs.
        string amount = reward.DisplayAmount.ToString("0.##", Texts.Writing);
        stat.WriteBy(() =>
            (UiLocalizationHelper.Read(reward.localizedRewardText) ?? "").Replace(
                "{0}",
                amount,
                StringComparison.Ordinal
            )
        );
    }
}
