/*
 * Checks what the static values of KarmaRuntimeModifiers do to damage, steps, the battle panel and
 * the blessings. The tests set these values directly, as a card would, and then read the result
 * from the hero, an enemy, a panel or an event. Because the values are static and belong to no
 * single card, each test relies on finding them neutral when its BoardGame starts.
 */
using Engine;
using Xunit;
using static BlessTag;

public sealed class KarmaRuntimeModifiersTests : IDisposable
{
    readonly BoardGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Tags_keep_what_other_cards_gave_them()
    {
        // Power ends at 1 + 1 - 1 = 1 and is the one entry left. Time would fall to 1 - 5 = -4 but
        // is dropped instead of kept below zero, and Oblivion and Joker take no bonus at all.
        foreach (
            (BlessTag tag, int amount) in ((BlessTag, int)[])
                [(Power, 1), (Power, 1), (Power, -1), (Time, 1), (Time, -5), (Oblivion, 1), (Joker, 1)]
        )
            KarmaRuntimeModifiers.AddBingoTagEfficiencyBonus(tag, amount);
        Assert.Equal([new(Power, 1)], KarmaRuntimeModifiers.BingoTagEfficiencyBonuses);
        // Switching the effects off hides the bonus from whoever asks, but doesn't erase it: the
        // same 1 is back once they are on again.
        KarmaRuntimeModifiers.BingoEffectsDisabled = true;
        Assert.Equal(0, KarmaRuntimeModifiers.GetBingoTagEfficiencyBonus(Power));
        KarmaRuntimeModifiers.BingoEffectsDisabled = false;
        Assert.Equal(1, KarmaRuntimeModifiers.GetBingoTagEfficiencyBonus(Power));
    }

    /// <summary>
    /// Up gives skills 1 + 0.3, while Left and Right give them 1 - 0.3. Left is also the enforced
    /// direction, so normal attacks get 1.3 there. A diagonal changes neither.
    /// </summary>
    [Theory]
    [InlineData(Direction.Up, 1.3f, 1)]
    [InlineData(Direction.Left, 0.7f, 1.3f)]
    [InlineData(Direction.Right, 0.7f, 1)]
    [InlineData(Direction.UpLeft, 1, 1)]
    public void Some_directions_make_attacks_stronger_and_others_make_them_weaker(
        Direction way,
        float skill,
        float normal
    )
    {
        // Both plain values must be measured before the modifiers are set, since the expected
        // numbers are ratios to them.
        float plainSkill = Damage(isSkill: true),
            plainNormal = Damage(isSkill: false);
        KarmaRuntimeModifiers.DirectionalSkillDamageUpPercent = 0.3f;
        KarmaRuntimeModifiers.DirectionalSkillDamageDownPercent = -0.3f;
        KarmaRuntimeModifiers.EnforcedBasicAttackDirection = Direction.Left;
        KarmaRuntimeModifiers.EnforcedBasicAttackPercent = 0.3f;
        Assert.Equal(
            (skill, normal),
            (MathF.Round(Damage(isSkill: true) / plainSkill, 2), MathF.Round(Damage(isSkill: false) / plainNormal, 2))
        );

        float Damage(bool isSkill)
        {
            _game.Hero.Direction = way;
            // A base of 1000 keeps the rounding to whole damage too small to show in two decimals,
            // and a critical rate of 0 keeps luck out of the ratio.
            _game.Hero.AttributeSystem.SetBaseStat(StatType.Attack, 1000);
            _game.Hero.AttributeSystem.SetBaseStat(StatType.CriticalRate, 0);
            _game.Hero.AttributeSystem.ForceRecalculate();
            var attack = new AttackData
            {
                damageRate = 1,
                isSkillAttack = isSkill,
                isNormalAttack = !isSkill,
            };
            return _game.Hero.AttackSystem.CreateDamageInfo(null, new AttackInstance(attack, 0)).DamageAmount;
        }
    }

    [Fact]
    public void No_enemy_gains_by_the_better_direction()
    {
        Enemy foe = _game.Driver.Put<Enemy>("skeleton", 6, 6);
        int usual = Blow();
        // The enforced direction is the one the enemy already faces, so the bonus of 0.3 would
        // show in its second blow if it counted for enemies.
        KarmaRuntimeModifiers.EnforcedBasicAttackDirection = foe.Direction;
        KarmaRuntimeModifiers.EnforcedBasicAttackPercent = 0.3f;
        Assert.Equal(usual, Blow());

        int Blow() =>
            foe
                .AttackSystem.CreateDamageInfo(
                    null,
                    new AttackInstance(new() { damageRate = 100, neverCritical = true }, 0)
                )
                .DamageAmount;
    }

    [Fact]
    public void A_step_can_count_twice_and_the_second_time_waits_for_a_pause_to_end()
    {
        int again = 0;
        // With no chance set yet, this call has to drop its action. The count of 1 at the end
        // therefore comes from the second call alone.
        KarmaRuntimeModifiers.TryRetriggerAfterMovementEffect(() => again++);
        KarmaRuntimeModifiers.MovementEffectRetriggerChance = 1;
        KarmaRuntimeModifiers.TryRetriggerAfterMovementEffect(() => again++);
        _game.Driver.Run(0.1f);
        // The repetition is still waiting after 0.1 seconds. The 0.5 seconds of pause don't count
        // towards its delay, so it comes in the 0.1 seconds after the release.
        _game.Driver.Game.Clock.Pause(this);
        _game.Driver.Run(0.5f);
        _game.Driver.Game.Clock.Release(this);
        Assert.Equal(0, again);
        _game.Driver.Run(0.1f);
        Assert.Equal(1, again);
    }

    [Fact]
    public void A_hammer_that_steps_charge_is_charged_by_one_step()
    {
        // A chance of 1 makes the repetition of the step certain. The second of running time lets
        // it happen before the hit, and the blessing must still report one activation, not two.
        KarmaRuntimeModifiers.MovementEffectRetriggerChance = 1;
        _game.Give("wind-hammer", (Scale, 2));
        int charged = 0;
        _game.Driver.Manager<EventManager>().OnBlessingEffectActivated += _ => charged++;
        Assert.True(_game.Hero.PerformMoveAction(_game.Driver[3, 4]));
        _game.Driver.Run(1);
        _game.Hero.AttackSystem.OnTargetHit(
            _game.Driver.Put<Enemy>("skeleton", 6, 6).HealthSystem,
            _game.Hero.normalAttack,
            default,
            default
        );
        Assert.Equal(1, charged);
    }

    [Fact]
    public void What_cards_have_changed_ends_with_them_and_the_panel_shows_it_each_time()
    {
        _game.Driver.Open<FixedCanvasManager>();
        BattlePanelController panel = _game.Driver.Find<BattlePanelController>();
        // The stacks go to 3, then to 0 because -3 can't push them below zero, then to 3 again.
        // The third round shows that the clean-up leaves the values usable, and that the button
        // follows a change after it has been reset.
        foreach (bool isOpen in (bool[])[true, false, true])
        {
            KarmaRuntimeModifiers.CanOpenBlessRearrangeAnywhere = isOpen;
            KarmaRuntimeModifiers.SetBlessingDestroyedAttackStacks(isOpen ? 3 : -3);
            Assert.Equal(
                (isOpen, isOpen ? 3 : 0),
                (panel.blessRearrangeButton.Object.IsOn, KarmaRuntimeModifiers.BlessingDestroyedAttackStacks)
            );
            _game.Driver.Manager<KarmaManager>().CleanUpAppliedEffects();
            Assert.Equal(
                (false, 0),
                (panel.blessRearrangeButton.Object.IsOn, KarmaRuntimeModifiers.BlessingDestroyedAttackStacks)
            );
        }
    }

    [Fact]
    public void Lost_and_refused_blessings_are_told_once()
    {
        List<BlessInstance> gone = [];
        KarmaRuntimeModifiers.OnBlessingRemoved += gone.Add;
        // The index -1 stands for a blessing that never lay on the board. Replacing the old one
        // and refusing this one are both announced, in that order, while the spent one is removed
        // as consumed and isn't announced.
        BlessInstance old = _game.Lay(0, Power),
            refused = new(BoardGame.Record(Power), -1),
            spent = _game.Lay(1, Power);
        _game.Blessings.ConfirmBlessingPlacement(_game.Hero, null, old, new BlessInstance?[3, 3]);
        _game.Blessings.ConfirmBlessingPlacement(_game.Hero, null, refused, new BlessInstance?[3, 3]);
        _game.Owned.RemoveConsumedBlessing(spent);
        Assert.Equal([old, refused], gone);
    }
}
