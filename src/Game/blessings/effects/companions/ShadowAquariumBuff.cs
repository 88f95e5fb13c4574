using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

public sealed class ShadowAquariumBuff : BlessBuff
{
    public required float followSeconds;

    /// <summary>The eye stays in its place for so long before the bite.</summary>
    public required float warningSeconds;
    public required int bleedGrade;
    public required AttackData explosionAttackData;
    public required Template eyeMarkPrefab,
        sharkFrontPrefab;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveShadowAquariumEffect(player, instance, this);
}

/// <summary>A shark circles under the floor: a shadow below somebody, then an eye that stays, then teeth.</summary>
public sealed class ActiveShadowAquariumEffect(Player player, BlessInstance instance, ShadowAquariumBuff buff)
    : CompanionEffect(player, instance),
        IUpdatableBuff
{
    readonly Summoner _summoner = new(player, instance);
    readonly List<Routine> _hunts = [];
    BlessingClock _clock;
    float _interval,
        _damageRate;

    bool IsHunting => _hunts.Exists(static hunt => !hunt.HasEnded);

    protected override void Begin()
    {
        OnRoomEnter(CallOff, alsoResumed: true);
        OnBeforeHit(MakeBleed);
        AtEnd(_summoner.CleanUp);
    }

    protected override void RecalculateStats()
    {
        _interval = ValueOf(BlessTag.Time);
        // The value that grows is added to the one at the beginning.
        _damageRate = ValueOf(BlessTag.Power) + ConditionOf(BlessTag.Power).baseValue;
    }

    public void Update(float deltaTime)
    {
        if (Hero.IsDie || IsHunting || !HasFoes() || !_clock.Tick(deltaTime, _interval))
            return;
        _hunts.Clear();
        _summoner.Bring(
            (strength, _) =>
            {
                if (PickFoe() is not { } target || Run(Co_Hunt(target, strength)) is not { } hunt)
                    return;
                _hunts.Add(hunt);
                FlashIcon();
            }
        );
    }

    /// <summary>Ends all hunts: nobody is bitten who stands in another room by now.</summary>
    void CallOff()
    {
        _clock.Restart();
        _summoner.CleanUp();
        foreach (Routine hunt in _hunts)
            hunt.Stop();
        _hunts.Clear();
    }

    IEnumerator Co_Hunt(Enemy enemy, float strength)
    {
        Ref<Enemy> target = enemy;
        Vector2 place = enemy.Object.Position;
        Ref<SceneObject> mark = Mark(enemy, Pool.Get(buff.eyeMarkPrefab, place));
        try
        {
            float time = 0;
            while (time < buff.followSeconds && target.Now is { IsDie: false, IsActive: true } hunted)
            {
                place = hunted.Object.Position;
                yield return null;
                time += BlessingTimeHelper.GetScaledDeltaTime(Hero.Clock.Delta);
            }
            if (GridRepository.Instance.CellAt(place) is { } cell)
                place = new(cell.x, cell.y);
            mark.Now?.Need<ShadowAquariumMark>().PinInPlace(place);
            yield return Wait.Seconds(BlessingTimeHelper.GetScaledDuration(buff.warningSeconds));
        }
        finally
        {
            Pool.Return(mark.Now);
        }
        Bite(place, strength);
    }

    void Bite(Vector2 place, float strength)
    {
        Pool.Get(buff.sharkFrontPrefab, place).LocalScale *= SummonKarmaPerformance.GetVisualScaleMultiplier(strength);
        Hero.AttackSystem.GenerateAttack(
            buff.explosionAttackData,
            Hero,
            ReplaceDamage(buff.explosionAttackData, _damageRate * strength),
            new([new Vector3(place, 0)])
        );
        Sfx.PlayAt(SfxId.Blessing_Nova, place);
    }

    void MakeBleed(IDamageable? target, AttackInstance attack)
    {
        if (attack.Data == buff.explosionAttackData)
            EnemyOf(target)?.ConditionHandler.AddEffect(StatusType.Bleed, buff.bleedGrade, Hero, this);
    }
}
