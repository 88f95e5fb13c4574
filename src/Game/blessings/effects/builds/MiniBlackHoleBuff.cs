using System.Numerics;
using Engine;

public sealed class MiniBlackHoleBuff : BlessBuff
{
    /// <summary>
    /// One attack for each stage of the hole's growth. Until it is used, the effect that announces the attack hangs
    /// over the hero.
    /// </summary>
    public required AttackData[] attacksByGrade;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveMiniBlackHoleEffect(player, instance, this);
}

/// <summary>While the skill is held, a black hole grows over the hero's head. It flies out with the skill.</summary>
public sealed class ActiveMiniBlackHoleEffect(Player player, BlessInstance instance, MiniBlackHoleBuff buff)
    : BlessingEffect(player, instance),
        IUpdatableBuff,
        IReleaseSkillBlessingEffect
{
    const float ChargeGrowthStartProgress = 0.5f,
        MovingBlackHoleTickInterval = 1;
    static readonly Vector2 _overHead = new(0, 1.3f);

    readonly Summoner _summoner = new(player, instance);
    BlessingClock _clock;
    float _growthInterval;

    /// <summary>The stage that the hole has reached; 0 while there is none.</summary>
    int _growthStages;
    Ref<SceneObject> _growing;

    protected override void Begin() =>
        AtEnd(() =>
        {
            _summoner.CleanUp();
            Hide();
        });

    protected override void RecalculateStats() => _growthInterval = ValueOf(BlessTag.Time);

    public void Update(float deltaTime)
    {
        if (!Hero.IsHoldingActiveSkill)
            GiveUp();
        if (!Hero.IsChargingActiveSkill)
            return;
        if (_growthStages == 0)
        {
            if (Hero.thisController.CurrentTotalChargeProgress >= ChargeGrowthStartProgress)
                Grow();
            return;
        }
        if (_growthStages < buff.attacksByGrade.Length && _clock.Tick(deltaTime, _growthInterval))
            Grow();
    }

    public void ApplyReleaseSkillAttackBonus(AttackData attackData)
    {
        if (_growthStages == 0)
            return;
        AttackData grown = buff.attacksByGrade[_growthStages - 1];
        GiveUp();
        _summoner.CleanUp();
        _summoner.Bring((strength, _) => Launch(grown, strength));
        FlashIcon();
    }

    void Grow()
    {
        AttackData grown = buff.attacksByGrade[_growthStages++];
        Hide();
        if (grown.visualData.preparingEffectPrefab is { } look)
        {
            SceneObject seen = ObjectPoolManager.Instance.Get(look, Hero.Object);
            seen.LocalPosition = _overHead;
            _growing = seen;
        }
        FlashIcon();
    }

    void GiveUp()
    {
        _growthStages = 0;
        _clock.Restart();
        Hide();
    }

    /// <summary>Sends the hole out. On its way it strikes once a second.</summary>
    void Launch(AttackData grown, float strength) =>
        Use(
            grown,
            hole =>
            {
                hole.tickIntervalOverride = MovingBlackHoleTickInterval;
                Scale(hole, strength);
            },
            new(this, BonusType.PercentDamage, strength - 1)
        );

    void Hide() => Pool.Return(_growing.Now);
}
