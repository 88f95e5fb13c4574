/*
 * Shows how a song ended: four numbers count up from zero one after another, the reward is filled
 * in, and the confirm button comes once the entrance and the counts are over. HasMoonEventResult
 * must be true before ShowMoonEvent, which throws otherwise, and SetSongLost must come before it,
 * because the flag is read and cleared there. The running count is kept in a field so that
 * ResetMoonEvent can stop it, and the methods that show a run or a raid call that too.
 */
using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>The moon festival: how well the rhythm was kept.</summary>
public sealed partial class ResultPanel
{
    /// <summary>How long the view's own entrance takes.</summary>
    const float MoonEventEntranceSeconds = 3.24f;
    /// <summary>
    /// Keeps the length of a count above zero even if moonEventCountDuration is set to zero or
    /// less.
    /// </summary>
    const float ShortestCountSeconds = 0.01f;

    public Box? moonEventResultGO,
        moonEventRewardsRoot;
    public Text? moonEventScoreText,
        moonEventPerfectText,
        moonEventGoodText,
        moonEventMissText;
    public ResultRewardSlotDisplay[] moonEventRewardSlots = [];
    public required Text moonEventRewardsAbout,
        moonEventRewardsUses;
    /// <summary>
    /// Seconds from the start of the sequence until each number begins to count; negative ones are
    /// taken as 0.
    /// </summary>
    public float moonEventScoreDelay = 2.23f,
        moonEventPerfectDelay = 2.67f,
        moonEventGoodDelay = 2.75f,
        moonEventMissDelay = 2.83f;
    public float moonEventCountDuration = 0.65f;

    /// <summary>Seen behind a hero who has won a song.</summary>
    public required Box moonEventRays;
    public required Text moonEventTitle;

    Sequence? _moonEventCountSequence;
    bool _isSongLost;

    /// <summary>Says how the song ended, for the next result only.</summary>
    public void SetSongLost(bool isLost) => _isSongLost = isLost;

    /// <summary>Whether the result can be shown. Ask before the screen is covered.</summary>
    [MemberNotNullWhen(
        true,
        nameof(moonEventScoreText),
        nameof(moonEventPerfectText),
        nameof(moonEventGoodText),
        nameof(moonEventMissText)
    )]
    public bool HasMoonEventResult() =>
        moonEventResultGO is not null
        && moonEventRewardsRoot is not null
        && moonEventRewardSlots.Length > 0
        && moonEventScoreText is not null
        && moonEventPerfectText is not null
        && moonEventGoodText is not null
        && moonEventMissText is not null;

    public void ShowMoonEvent(
        int score,
        int perfect,
        int good,
        int miss,
        Action onConfirm,
        Item? rewardItem,
        int rewardAmount
    )
    {
        Object.IsOn = true;
        if (!HasMoonEventResult())
            throw new InvalidOperationException("Parts of the moon festival's result are missing.");
        // Has to come before the new sequence is stored, or an earlier count would run on and
        // write into the same texts.
        ResetMoonEvent();
        _onConfirmHandler = onConfirm;
        ShowOnly(moonEventResultGO);
        TryToFill(() => FillMoonEventReward(rewardItem, rewardAmount));
        // Read and cleared before the hero is shown, so a lost song can't colour the next result
        // even if that step fails.
        bool isLost = _isSongLost;
        _isSongLost = false;
        TryToFill(() => ShowHero(moonEventHero, TakeTally(), isLost ? "beaten" : null));
        moonEventRays.Object.IsOn = !isLost;
        moonEventTitle.Show(isLost ? "result.defeat" : "result.moon");
        Sequence counts = Game.Tweens.Sequence(this);
        _moonEventCountSequence = counts;
        Count(moonEventScoreText, score, moonEventScoreDelay);
        Count(moonEventPerfectText, perfect, moonEventPerfectDelay);
        Count(moonEventGoodText, good, moonEventGoodDelay);
        Count(moonEventMissText, miss, moonEventMissDelay);
        counts.InRealTime();
        // The longest of the three waits wins. With the values set here the last count starts at
        // 2.83 and takes 0.65 seconds, so it ends at 3.48, after the entrance at 3.24.
        Come(moonEventConfirmButton, Math.Max(inputBlockDuration, Math.Max(MoonEventEntranceSeconds, counts.Seconds)));

        void Count(Text label, int value, float delay)
        {
            // Written at once, since the tween starts only after its delay and the number of an
            // earlier result would stand there until then.
            label.Value = "0";
            counts.Insert(
                Math.Max(0, delay),
                Game.Tweens.Run(label, Math.Max(ShortestCountSeconds, moonEventCountDuration), part =>
                        label.Value = ResultNumbers.Grouped((long)Math.Round(value * (double)part))
                    )
                    .With(Ease.OutCubic)
            );
        }
    }

    /// <summary>
    /// An amount of zero or less counts as no reward, even with an item. Then the whole reward part
    /// is hidden and its texts stay as they were.
    /// </summary>
    void FillMoonEventReward(Item? item, int amount)
    {
        Item? won = amount > 0 ? item : null;
        moonEventRewardsRoot!.Object.IsOn = won is not null; // HasMoonEventResult has looked for it.
        // A song gives at most one reward, so all slots are cleared and only the first is filled;
        // HasMoonEventResult has made sure that there is one.
        foreach (ResultRewardSlotDisplay slot in moonEventRewardSlots)
            slot.Object.IsOn = false;
        if (won is null)
            return;
        moonEventRewardSlots[0].Show(won, AnimatedCurrencyDisplay.FormatCount(amount));
        moonEventRewardsAbout.Show(won.localizedName.Name);
        Explain([won], moonEventRewardsUses);
    }

    /// <summary>
    /// Works without a view, too, because results of other kinds call it before they show their
    /// own.
    /// </summary>
    void ResetMoonEvent()
    {
        StopMoonEventCount();
        if (moonEventResultGO is { } view)
            view.Object.IsOn = false;
    }

    void StopMoonEventCount()
    {
        _moonEventCountSequence?.Kill();
        _moonEventCountSequence = null;
    }
}
