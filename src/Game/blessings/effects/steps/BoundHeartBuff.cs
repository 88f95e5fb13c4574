public sealed class BoundHeartBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBoundHeartEffect(player, instance);
}

/// <summary>A heart follows the hero. While he stands in it, he strikes harder.</summary>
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

    /// <summary>Whether there is a second heart doesn't change any more.</summary>
    bool _isSecondDecided;

    protected override void Begin()
    {
        KarmaManager karma = KarmaManager.Instance;
        Listen(() => karma.OnPermanentKarmaChanged += Refresh, () => karma.OnPermanentKarmaChanged -= Refresh);
        AddHeart(isDuplicate: false);
        MaybeAddSecond();
        // In a resumed run karma is restored only after the blessings, so the roll may have to wait until now.
        OnRoomEnter(
            () =>
            {
                MaybeAddSecond();
                _isSecondDecided = true;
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

    /// <summary>Rolls once for a second heart, as soon as there is any chance of one.</summary>
    void MaybeAddSecond()
    {
        if (_isSecondDecided || Hero.AttributeSystem is not { Tuning.SummonDuplicateChance: > 0 } stats)
            return;
        _isSecondDecided = true;
        if (SummonKarmaPerformance.ShouldSpawnDuplicate(stats))
            AddHeart(isDuplicate: true);
    }

    void AddHeart(bool isDuplicate)
    {
        var heart = Show(BlessEffectType.BoundHeart, Hero.Object.Position).Need<BoundHeartController>();
        _hearts.Add(heart);
        heart.Initialize(Hero, isDuplicate);
        if (!isDuplicate)
            return;
        _hearts[0].Aside = -Aside;
        heart.Aside = Aside;
    }

    void Refresh()
    {
        if (Hero.AttributeSystem.Tuning.SummonOutcomeRollEnabled)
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
        HeroTuning tuning = Hero.AttributeSystem.Tuning;
        float usual = 1 + tuning.SummonPerformanceBonus;
        if (isDuplicate)
            return usual * tuning.SummonDuplicatePerformance;
        return tuning.SummonOutcomeRollEnabled ? usual * Instance.customStateValue : usual;
    }

    /// <summary>The drawn outcome is saved with the blessing, and isn't drawn again.</summary>
    void DrawOutcomeOnce()
    {
        foreach (float outcome in _outcomes)
            if (Math.Abs(Instance.customStateValue - outcome) < Same)
                return;
        Instance.customStateValue = SummonKarmaPerformance.RollOutcomeMultiplier();
    }
}
