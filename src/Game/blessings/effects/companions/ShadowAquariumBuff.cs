/*
 * Starts a hunt whenever the interval has passed, foes are present and no earlier hunt is running.
 * Each hunt is a routine: a mark follows the enemy for a while, is then pinned to a cell as a
 * warning, and an explosion strikes that cell. Update starts the routines through the summoner and
 * keeps them in _hunts, so that CallOff can stop them when a room is entered. The explosion is
 * recognised by its attack data in MakeBleed, which adds the bleeding.
 */
using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

public sealed class ShadowAquariumBuff : BlessBuff
{
    public required float followSeconds;

    /// <summary>How long the eye stays in its place before the bite, as a warning.</summary>
    public required float warningSeconds;
    public required int bleedGrade;
    public required AttackData explosionAttackData;
    public required Template eyeMarkPrefab,
        sharkFrontPrefab;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveShadowAquariumEffect(player, instance, this);
}

/// <summary>
/// A shark hunts an enemy from below the floor. First its shadow follows the enemy, then an eye shows where it will
/// bite.
/// </summary>
public sealed class ActiveShadowAquariumEffect(Player player, BlessInstance instance, ShadowAquariumBuff buff)
    : CompanionEffect(player, instance),
        IUpdatableBuff
{
    readonly Summoner _summoner = new(player, instance);
    readonly List<Routine> _hunts = [];
    BlessingClock _clock;
    float _interval,
        _damageRate;

    /// <summary>
    /// Ended hunts stay in the list until the next round, so its count alone would not tell.
    /// </summary>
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
        // The grade's value is added to a base value.
        _damageRate = ValueOf(BlessTag.Power) + ConditionOf(BlessTag.Power).baseValue;
    }

    public void Update(float deltaTime)
    {
        // The clock must come last: it ticks only if the other tests pass, so it stands still
        // during a hunt, without foes and after the hero's death. The interval thus counts from
        // the end of a hunt, not from its start.
        if (Hero.IsDie || IsHunting || !HasFoes() || !_clock.Tick(deltaTime, _interval))
            return;
        _hunts.Clear();
        _summoner.Bring(
            (strength, _) =>
            {
                // Each call picks its own target, so a duplicate may hunt a different enemy.
                // Without a target or a started routine there is no hunt to keep and no icon to
                // flash.
                if (PickFoe() is not { } target || Run(Co_Hunt(target, strength)) is not { } hunt)
                    return;
                _hunts.Add(hunt);
                FlashIcon();
            }
        );
    }

    /// <summary>Ends all hunts when the hero changes rooms.</summary>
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
        // The enemy may vanish while the routine waits, so it is looked up anew through the
        // reference on each pass.
        Ref<Enemy> target = enemy;
        Vector2 place = enemy.Object.Position;
        Ref<SceneObject> mark = Mark(enemy, Pool.Get(buff.eyeMarkPrefab, place));
        try
        {
            float time = 0;
            // If the target dies or is switched off, only the following ends early. The hunt goes
            // on with the last place seen, and the bite still comes there.
            while (time < buff.followSeconds && target.Now is { IsDie: false, IsActive: true } hunted)
            {
                place = hunted.Object.Position;
                yield return null;
                time += BlessingTimeHelper.GetScaledDeltaTime(Hero.Clock.Delta);
            }
            // Moves the bite to the position of the cell. Where there is no cell, the place stays
            // as it was.
            if (GridRepository.Instance.CellAt(place) is { } cell)
                place = new(cell.x, cell.y);
            // From here on the place is fixed, so an enemy can leave it during the warning.
            mark.Now?.Need<ShadowAquariumMark>().PinInPlace(place);
            yield return Wait.Seconds(BlessingTimeHelper.GetScaledDuration(buff.warningSeconds));
        }
        finally
        {
            Pool.Return(mark.Now);
        }
        // Stands after the finally block, so a hunt that is stopped early does not bite.
        Bite(place, strength);
    }

    void Bite(Vector2 place, float strength)
    {
        // Strength affects both size and damage: with a _damageRate of 1.5, strength 2 makes a
        // rate of 3.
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
        // Comparing the data limits the bleeding to this blessing's explosion; the hero's other
        // attacks pass through unchanged.
        if (attack.Data == buff.explosionAttackData)
            EnemyOf(target)?.ConditionHandler.AddEffect(StatusType.Bleed, buff.bleedGrade, Hero, this);
    }
}
