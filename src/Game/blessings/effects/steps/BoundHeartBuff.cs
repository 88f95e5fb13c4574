public sealed class BoundHeartBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBoundHeartEffect(player, instance);
}

/// <summary>A heart follows the hero, and lets him strike harder as long as he stands in it.</summary>
public sealed class ActiveBoundHeartEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    const float Aside = 0.35f,
        Same = 0.001f;
    static readonly IReadOnlyList<float> _outcomes =
    [
        1 + SummonKarmaPerformance.OutcomeGreatSuccessBonus,
        1 + SummonKarmaPerformance.OutcomeSuccessBonus,
        1 - SummonKarmaPerformance.OutcomeFailurePenalty,
    ];

    readonly List<BoundHeartController> _hearts = [];
    float _power,
        _scale;
    bool _isCounted;

    protected override void Begin()
    {
        KarmaManager karma = KarmaManager.Instance;
        Listen(() => karma.OnPermanentKarmaChanged += Refresh, () => karma.OnPermanentKarmaChanged -= Refresh);
        AddHeart(isDuplicate: false);
        MaybeAddSecond();
        // A run that goes on gets its karma back after its blessings.
        OnRoomEnter(
            () =>
            {
                MaybeAddSecond();
                _isCounted = true;
                Refresh();
            },
            alsoResumed: true
        );
    }

    protected override void RecalculateStats()
    {
        _power = ValueOf(BlessTag.Power);
        _scale = ValueOf(BlessTag.Scale);
        Refresh();
    }

    /// <summary>Luck is asked once, as soon as there is any.</summary>
    void MaybeAddSecond()
    {
        if (_isCounted || Hero.AttributeSystem is not { SummonDuplicateChance: > 0 } stats)
            return;
        _isCounted = true;
        if (SummonKarmaPerformance.ShouldSpawnDuplicate(stats))
            AddHeart(isDuplicate: true);
    }

    void AddHeart(bool isDuplicate)
    {
        if (Show(BlessEffectType.BoundHeart, Hero.Object.Position)?.Need<BoundHeartController>() is not { } heart)
            return;
        _hearts.Add(heart);
        heart.Initialize(Hero, isDuplicate);
        if (!isDuplicate)
            return;
        _hearts[0].Aside = -Aside;
        heart.Aside = Aside;
    }

    void Refresh()
    {
        if (Hero.AttributeSystem.SummonOutcomeRollEnabled)
            DrawOutcomeOnce();
        foreach (BoundHeartController heart in _hearts)
        {
            float strength = StrengthOf(heart.IsDuplicateSpawn);
            if (strength > 0)
                heart.UpdateStats(
                    strength * _power,
                    SummonKarmaPerformance.GetVisualScaleMultiplier(strength) * _scale
                );
            else
                heart.UpdateStats(0, 1);
        }
    }

    float StrengthOf(bool isDuplicate)
    {
        AttributeSystem stats = Hero.AttributeSystem;
        float usual = 1 + stats.SummonPerformanceBonus;
        if (isDuplicate)
            return usual * stats.SummonDuplicatePerformance;
        return stats.SummonOutcomeRollEnabled ? usual * Instance.customStateValue : usual;
    }

    /// <summary>The outcome that was drawn stays with the blessing, also in a saved run.</summary>
    void DrawOutcomeOnce()
    {
        foreach (float outcome in _outcomes)
            if (Math.Abs(Instance.customStateValue - outcome) < Same)
                return;
        Instance.customStateValue = SummonKarmaPerformance.RollOutcomeMultiplier();
    }
}
