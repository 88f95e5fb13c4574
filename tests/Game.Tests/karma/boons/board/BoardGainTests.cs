/*
 * Applies gains whose strength depends on blessings, curses or the normal attack, and changes
 * these while the gain is active. Most tests read the usual value first, apply the gain, and
 * expect exactly that value again after CleanUp or once the condition has gone. xUnit makes a new
 * instance, and with it a new BoardGame, for each test, so nothing laid or applied reaches another
 * one.
 */
using Xunit;
using static BlessTag;

/// <summary>Gains that follow the board of blessings.</summary>
public sealed class BoardGainTests : IDisposable
{
    /// <summary>Attacks are whole numbers.</summary>
    const float Rounding = 0.51f;

    readonly BoardGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Each_line_can_make_the_hero_stronger()
    {
        LayLine();
        AssertRaisesAttack(new KarmaPositiveAttackPerBingoLineEffect { percentPerBingoLine = 0.5f }, by: 0.5f);
    }

    [Fact]
    public void Each_empty_slot_can_make_the_hero_stronger()
    {
        // The board has nine slots, so an empty one gives 0.9. Three blessings leave six, and 0.6.
        // The same gain is applied twice, which works only because the helper cleans it up in
        // between.
        var gain = new KarmaPositiveAttackPerEmptyBlessingSlotEffect { percentPerEmptySlot = 0.1f };
        AssertRaisesAttack(gain, by: 9 * 0.1f);
        LayLine();
        AssertRaisesAttack(gain, by: 6 * 0.1f);
    }

    [Fact]
    public void A_full_board_without_a_line_can_make_the_hero_stronger()
    {
        float usual = _game.Stat(StatType.Attack);
        var gain = new KarmaPositiveAttackOnFullNoBingoNoCurseEffect { bonusAttackPercent = 1 };
        AssertRaisesAttack(gain, by: 0);
        // The helper has taken the gain back, so it is applied again and stays active while the
        // board fills.
        gain.Apply(_game.Hero);
        // Read in rows of three: Power Time Power, Power Time Power, Time Power Time. No row,
        // column or diagonal has three equal tags, so the board is full without a line.
        BlessTag[] tags = [Power, Time, Power, Power, Time, Power, Time, Power, Time];
        for (int slot = 0; slot < tags.Length; slot++)
            _game.Lay(slot, tags[slot]);
        Assert.Equal(usual * 2, _game.Stat(StatType.Attack), Rounding);
        // One gap is enough to end the bonus, though the gain itself is still applied.
        _game.Board.RemoveBlessingFromBoard(0, 0);
        Assert.Equal(usual, _game.Stat(StatType.Attack));
    }

    [Fact]
    public void A_line_of_blessings_that_match_every_tag_can_make_the_hero_quicker()
    {
        float usual = _game.Stat(StatType.MoveSpeed);
        var gain = new KarmaPositiveOblivionBingoActionSpeedEffect { speedBonus = 0.3f };
        gain.Apply(_game.Hero);
        LayLine();
        // A line of ordinary blessings doesn't count: the speed stays as it was, and the card
        // isn't even available.
        Assert.Equal((usual, false), (_game.Stat(StatType.MoveSpeed), gain.IsAvailableForPlayerType(default)));
        // Handing back all the candidates converts the whole line and leaves nothing to chance.
        KarmaPositiveRandomBlessingToOblivionEffect.Convert(_game.Hero, static all => all);
        Assert.True(gain.IsAvailableForPlayerType(default));
        Assert.Equal(usual * 1.3f, _game.Stat(StatType.MoveSpeed), 0.001f);
        Assert.Equal(0.3f, KarmaRuntimeModifiers.OblivionBingoActionSpeedBonusPercent);
        // Breaking the line has to take back both the hero's speed and the shared modifier,
        // without any CleanUp.
        _game.Board.RemoveBlessingFromBoard(0, 0);
        Assert.Equal(usual, _game.Stat(StatType.MoveSpeed));
        Assert.Equal(0, KarmaRuntimeModifiers.OblivionBingoActionSpeedBonusPercent);
        gain.CleanUp(_game.Hero);
    }

    [Fact]
    public void Lost_blessings_count_for_the_rest_of_the_run()
    {
        float usual = _game.Stat(StatType.Attack);
        var gain = new KarmaPositiveAttackOnBlessingDestroyedEffect { attackPercentPerRemoval = 0.25f };
        gain.Apply(_game.Hero);
        BlessInstance first = _game.Lay(0, Power),
            second = _game.Lay(1, Time);
        _game.Owned.RemoveBlessing(first.InstanceID);
        _game.Owned.RemoveBlessing(second.InstanceID);
        // Two losses at 0.25 each make 1.5 times the attack. Their number is kept in the runtime
        // save and not in the gain.
        Assert.Equal(
            (usual * 1.5f, 2),
            (_game.Stat(StatType.Attack), _game.Save.Runtime.karmaBlessingDestroyedAttackStacks)
        );
        // Cleaning up removes the bonus but not the saved count of 2, so the next Apply gives the
        // full 1.5 at once, without another loss.
        gain.CleanUp(_game.Hero);
        KarmaRuntimeModifiers.Reset();
        Assert.Equal(usual, _game.Stat(StatType.Attack));
        gain.Apply(_game.Hero); // The run goes on.
        Assert.Equal(usual * 1.5f, _game.Stat(StatType.Attack));
    }

    [Fact]
    public void A_card_for_another_order_opens_no_empty_board()
    {
        var gain = new KarmaPositiveBlessRearrangeSanctuaryEffect();
        BattlePanelController panel = _game.Driver.Open<BattlePanelController>();
        gain.Apply(_game.Hero);
        // With nothing to move, the press brings only a message. It must not use up the card,
        // since the same button opens the popup as soon as a blessing lies on the board.
        panel.OpenBlessRearrangeFromHud();
        _game.Driver.Step();
        Assert.Equal((null, "아직 옮길 축복이 없습니다"), (UIManager.Instance.CurrentOpenPopup, _game.Driver.Message));
        _game.Lay(0, Power);
        panel.OpenBlessRearrangeFromHud();
        Assert.IsType<BlessRearrangePopup>(UIManager.Instance.CurrentOpenPopup);
    }

    [Fact]
    public void Each_new_blessing_and_each_lifted_curse_can_heal_the_hero()
    {
        HealthSystem health = _game.Hero.HealthSystem;
        KarmaPositiveEffect[] gains =
        [
            new KarmaPositiveHealOnBlessingAcquiredEffect { healFractionOfCurrentHp = 0.1f },
            new KarmaPositiveHealOnCurseCleansedEffect { healFractionOfCurrentHp = 0.2f },
        ];
        foreach (KarmaPositiveEffect gain in gains)
            gain.Apply(_game.Hero);
        // Whatever the field is called, the heal is a share of the maximum: with 100 MaxHp the two
        // gains give 10 and 20, even to a hero with 1 health left.
        int tenth = (int)MathF.Round(health.MaxHp * 0.1f),
            fifth = (int)MathF.Round(health.MaxHp * 0.2f);
        // Both gains are active during both measurements, so the exact amounts also show that
        // neither answers to the other's event.
        Assert.Equal((tenth, fifth), (HealedBy(Gain), HealedBy(Cleanse)));
        foreach (KarmaPositiveEffect gain in gains)
            gain.CleanUp(_game.Hero);
        Assert.Equal((0, 0), (HealedBy(Gain), HealedBy(Cleanse)));

        // Starts from 1 health, so that the heal doesn't run into the maximum, and subtracts that
        // 1 again.
        int HealedBy(Action change)
        {
            health.SetCurrentHealth(1, health.CurrentShield);
            change();
            return health.CurrentHp - 1;
        }

        void Gain() => _game.Owned.AddBlessing(new(BoardGame.Record(Power), 1));

        void Cleanse() => _game.Driver.Manager<EventManager>().BroadcastCursedSlotCleansed(_game.Hero, 0);
    }

    [Fact]
    public void The_merged_attack_follows_the_heros_own()
    {
        Player hero = _game.Hero;
        AttackData own = hero.normalAttack,
            other = _game.Driver.Content.Get<AttackData>("nova");
        var gain = new KarmaPositiveMeleeToAoEDamageEffect
        {
            areaNormalAttack = _game.Driver.Content.Get<AttackData>("wide-blow"),
        };
        gain.Apply(hero);
        // The merged attack keeps the damage rate of the hero's own, has a range of 2.8, and must
        // still be recognised as his normal attack.
        Assert.Equal(
            (own.damageRate, 2.8f, true),
            (
                hero.normalAttack.damageRate,
                hero.normalAttack.colliderData.colliderRange,
                hero.IsNormalAttackData(hero.normalAttack)
            )
        );
        // A new attack replaces the merged one, so the merge has to be refreshed afterwards.
        // CleanUp must then give back this newer attack and not the one from before the gain.
        hero.normalAttack = other;
        _game.Driver.Manager<KarmaManager>().RefreshMergeAfterNormalAttackRebound(hero);
        Assert.Equal(other.damageRate, hero.normalAttack.damageRate);
        Assert.NotSame(other, hero.normalAttack);
        gain.CleanUp(hero);
        Assert.Same(other, hero.normalAttack);
    }

    [Fact]
    public void A_mage_made_anew_in_the_middle_of_a_run_gets_her_own_attack_back()
    {
        PlayerMage hero = _game.Driver.PutHero<PlayerMage>("mage", level: 0);
        AttackData own = hero.normalAttack;
        var gain = new KarmaPositiveMeleeToAoEDamageEffect
        {
            areaNormalAttack = _game.Driver.Content.Get<AttackData>("wide-blow"),
        };
        gain.Apply(hero);
        // Initialising her again must not make the merged attack pass for her own. Otherwise
        // CleanUp would give back the wrong one, or one without an instance in the attack system.
        hero.PlayerInitializeFromRuntime(hero.ThisGrid, preserveCombatVitals: true);
        Assert.NotSame(own, hero.normalAttack);
        gain.CleanUp(hero);
        Assert.Same(own, hero.normalAttack);
        Assert.NotNull(hero.AttackSystem.GetAttackInstance(own));
    }

    void LayLine()
    {
        for (int slot = 0; slot < 3; slot++)
            _game.Lay(slot, Power);
    }

    /// <summary>
    /// Expects the attack to grow by the given fraction, where 0 means no change, and to return
    /// exactly. The gain is no longer applied afterwards.
    /// </summary>
    void AssertRaisesAttack(KarmaPositiveEffect gain, float by)
    {
        float usual = _game.Stat(StatType.Attack);
        gain.Apply(_game.Hero);
        Assert.Equal(usual * (1 + by), _game.Stat(StatType.Attack), Rounding);
        gain.CleanUp(_game.Hero);
        Assert.Equal(usual, _game.Stat(StatType.Attack));
    }
}
