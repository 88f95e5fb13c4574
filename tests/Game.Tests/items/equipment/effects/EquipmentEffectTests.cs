/*
 * Wears chosen pieces on a warrior and measures his stats, shield and health, or what his blows do
 * to a sparring foe. The constructor puts both into the scene and records the icon of each effect
 * that fires. Strike deals a hit directly, so a test decides when he hits and in which wave.
 * Several tests swap the stats or options of an item of their own game to look at one effect
 * alone. Dispose ends that game.
 */
using Xunit;

/// <summary>What the worn pieces do to a hero and to those whom he strikes.</summary>
public sealed class EquipmentEffectTests : IDisposable
{
    // Pieces with effects of their own. EquipmentKind knows what else their numbers say.
    const int Heart = 13004,
        MoonEarring = 13005,
        FlameEarring = 13006,
        Feather = 13007,
        ShieldNecklace = 13104,
        Sun = 13105,
        Frost = 13106,
        Fang = 13107,
        Horns = 13204,
        BestRuby = 14231,
        Eye = 13205,
        Viper = 13206,
        Guard = 13304,
        Spikes = 13305,
        Bolt = 13306;

    readonly EquipmentGame _game = new(scene: "ground");
    readonly Player _hero;
    readonly Enemy _foe;
    /// <summary>
    /// Icons of the effects that fired, in order. Its length tells how often that happened, and the
    /// loops over blows use it to stop at the first one.
    /// </summary>
    readonly List<string> _flashed = [];

    public EquipmentEffectTests()
    {
        _hero = _game.Driver.Put<Player>("warrior", 4, 4);
        _foe = _game.Driver.Put<Enemy>("sparring-foe", 6, 4);
        _game.Driver.Manager<EventManager>().OnBlessingEffectActivated += icon => _flashed.Add($"{icon}");
    }

    HealthSystem Health => _hero.HealthSystem;
    AttributeSystem Stats => _hero.AttributeSystem;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Stats_come_and_go_with_the_pieces()
    {
        float[] bare = All();
        _game.Give(Heart, ShieldNecklace, Eye, Bolt, BestRuby, EquipmentGame.Gem);
        _game.Wear(Heart, ShieldNecklace, BestRuby, Bolt);
        float[] first = All();
        // Refreshing must replace the effects and not add them a second time.
        _game.Equipment.RefreshActivePlayerEquipmentEffects();
        Assert.Equal(first, All());
        // A second hero must not take the effects from the first.
        Player second = _game.Driver.Put<Player>("archer", 2, 2);
        Assert.Equal(first, All());
        // The second hero gets the effects of the same worn pieces, beside the first one and not
        // instead of him.
        Assert.True(second.AttributeSystem.GetCalculateStat(StatType.Attack) > second.BaseAttackDamage);
        foreach (EquipmentType slot in Enum.GetValues<EquipmentType>())
            _game.Equipment.Unequip(slot);
        // Taking off must leave no remainder, since the floats are compared exactly. All pieces
        // still lie in the bag here, so this also shows that unworn ones give nothing.
        Assert.Equal(bare, All());
        _game.Settle();

        float[] All() =>
            [
                .. Enum.GetValues<StatType>().Select(Stats.GetCalculateStat),
                Stats.GetCombatPower(),
                Stats.GetStableCombatPower(),
                Health.CurrentShield,
            ];
    }

    /// <summary>Each is felt by a healthy, a wounded or a shielded hero, or when he strikes.</summary>
    [Fact]
    public void The_effect_of_each_piece_does_something()
    {
        Assert.All(_game.Driver.Content.All<EquipmentPieces>(), piece =>
        {
            // The piece is looked up as Unique without stars. Its own stats are emptied and its
            // options cut down to the one effect, so that any difference comes from that effect.
            int id = new EquipmentKind(ItemRarity.Unique, piece.slot, 0, piece.line).ItemId;
            (_game.Item(id).baseStats, _game.Item(id).subOptions) = ([], [piece.effect]);
            float[] bare = Feel();
            _game.Give(id);
            _game.Wear(id);
            float[] worn = Feel();
            // Effects that fire on a hit don't show in the stats, so he strikes until one flashes.
            // Critical blows reach both those that need a critical hit and those that don't.
            for (int blows = 0; blows < 200 && _flashed.Count == 0; blows++)
                Strike(isCritical: true);
            Assert.True(_flashed.Count > 0 || !worn.SequenceEqual(bare));
            // The next piece must start from a bare hero and an empty list, or it would pass by
            // the flash of this one.
            _game.Equipment.Unequip(piece.slot);
            _flashed.Clear();
        });
        _game.Settle();

        float[] Feel()
        {
            // The shield must be read before the loop, because SetCurrentHealth overwrites it. A
            // piece whose effect is only a shield would otherwise go unnoticed.
            List<float> felt = [Health.CurrentShield];
            // Healthy with a shield, badly wounded without one, then healthy without one. The last
            // state also leaves him at full health with no shield for whatever follows.
            foreach ((float part, int shield) in (ReadOnlySpan<(float, int)>)[(1, 5), (0.1f, 0), (1, 0)])
            {
                Health.SetCurrentHealth(Health.MaxHp * part, shield);
                felt.AddRange(Enum.GetValues<StatType>().Select(Stats.GetCalculateStat));
            }
            return [.. felt];
        }
    }

    /// <summary>The archer causes no conditions by himself.</summary>
    [Fact]
    public void Whoever_burns_foes_by_a_piece_is_offered_what_feeds_on_conditions()
    {
        // Asked before the earring is worn, as the answer changes with what he wears.
        bool isOffered = BlessingOffers.Has(PlayerType.Archer, BlessSourceTag.Status);
        _game.Give(FlameEarring);
        _game.Wear(FlameEarring);
        Assert.Equal((false, true), (isOffered, BlessingOffers.Has(PlayerType.Archer, BlessSourceTag.Status)));
        _game.Settle();
    }

    [Fact]
    public void All_slots_together_give_more()
    {
        float health = Stats.GetCalculateStat(StatType.Hp),
            attack = Stats.GetCalculateStat(StatType.Attack);
        // No piece is worn here: slot levels count without one. With the ring at 19 and the rest
        // at 40, only health rises, by 3%.
        foreach (EquipmentType slot in Enum.GetValues<EquipmentType>())
            _game.Equipment.ApplyOptimisticSlotLevel(slot, slot == EquipmentType.Ring ? 19 : 40);
        Assert.Equal(
            (MathF.Round(health * 1.03f), attack),
            (Stats.GetCalculateStat(StatType.Hp), Stats.GetCalculateStat(StatType.Attack))
        );
        // A level beyond the end stops at 100. With the ring no longer behind, health has 8% and
        // attack 3%, both measured from the values before any bonus and not on top of the earlier
        // 3%.
        _game.Equipment.ApplyOptimisticSlotLevel(EquipmentType.Ring, 999);
        Assert.Equal(
            (MathF.Round(health * 1.08f), MathF.Round(attack * 1.03f), 100),
            (
                Stats.GetCalculateStat(StatType.Hp),
                Stats.GetCalculateStat(StatType.Attack),
                _game.Equipment.GetEquipmentSlotLevel(EquipmentType.Ring)
            )
        );
    }

    [Fact]
    public void A_shield_is_given_with_its_piece_and_taken_back_with_it()
    {
        _game.Give(ShieldNecklace, Guard);
        _game.Wear(ShieldNecklace, Guard);
        // The necklace gives 10% of maximum health and the bracelet 8%. Both are summed before
        // rounding, and the contribution for the save must be the same number.
        int shield = (int)MathF.Round(Health.MaxHp * 0.18f);
        Assert.Equal((shield, shield), (Health.CurrentShield, _game.Equipment.GetEquipmentShieldContributionForSave()));
        // A shield that was won in the run stays.
        Health.AddShield(7);
        _game.Equipment.Unequip(EquipmentType.Necklace);
        // The maximum is read anew, since it may have changed with the necklace. The bracelet's 8%
        // and the 7 points from the run remain.
        Assert.Equal((int)MathF.Round(Health.MaxHp * 0.08f) + 7, Health.CurrentShield);
        _game.Equipment.Unequip(EquipmentType.Bracelet);
        // The contribution for the save drops to 0 while 7 points stay, so a shield from the run
        // is never counted as one from equipment.
        Assert.Equal((7, 0), (Health.CurrentShield, _game.Equipment.GetEquipmentShieldContributionForSave()));
        _game.Settle();
    }

    [Theory]
    [InlineData(Sun, StatType.Attack, 0.7f, 0.69f)]
    [InlineData(Horns, StatType.Attack, 0.4f, 0.42f)]
    [InlineData(Spikes, StatType.DefenceRate, 0.5f, 0.52f)]
    public void Some_pieces_help_only_in_good_or_only_in_bad_health(int piece, StatType stat, float on, float off)
    {
        _game.Give(piece);
        _game.Wear(piece);
        // The usual value is taken with the piece already worn but its effect off. The stats that
        // it gives at all times thus don't blur the comparison.
        Feel(off);
        float usual = Stats.GetCalculateStat(stat);
        Feel(on);
        Assert.True(Stats.GetCalculateStat(stat) > usual);
        Feel(off);
        Assert.Equal(usual, Stats.GetCalculateStat(stat));

        // Rounding must not carry him over the threshold. With a maximum of 105, 70% is 73.5: 74
        // is still healthy enough, while 73 would already switch the effect off. For pieces that
        // help in bad health the floor keeps him at or below the limit.
        void Feel(float part) =>
            Health.SetCurrentHealth(
                part >= on && on > off ? MathF.Ceiling(Health.MaxHp * part) : MathF.Floor(Health.MaxHp * part),
                Health.CurrentShield
            );
    }

    [Fact]
    public void A_shield_can_raise_all_damage()
    {
        _game.Give(Fang);
        _game.Wear(Fang);
        float usual = Stats.GetCalculateStat(StatType.AllDamage);
        // A single point of shield is enough, and the bonus doesn't grow with its size.
        Health.AddShield(1);
        Assert.Equal(usual + 0.08f, Stats.GetCalculateStat(StatType.AllDamage), 4);
        Health.AddShield(-1);
        Assert.Equal(usual, Stats.GetCalculateStat(StatType.AllDamage));
    }

    /// <summary>The bonus raises the very maximum by which it is measured.</summary>
    [Fact]
    public void A_bonus_that_changes_its_own_ratio_comes_to_rest()
    {
        _game.Item(Sun).subOptions = [WhenHealthy(StatType.Hp, 1)];
        _game.Give(Sun);
        _game.Wear(Sun);
        int told = 0;
        // Both changes below may report at most 20 times together. If the raised maximum pulled
        // the ratio under 0.7, the bonus would go, the ratio would rise and the bonus would
        // return; the assertion breaks such a loop instead of letting it run on.
        Health.OnHealthChanged += (_, _, _) => Assert.InRange(++told, 1, 20);
        Health.SetCurrentHealth(Health.MaxHp * 0.5f, 0);
        Health.SetCurrentHealth(Health.MaxHp, 0);
    }

    [Fact]
    public void Equal_effects_add_up_on_one_piece_only()
    {
        // The first threshold counts for both.
        _game.Item(Sun).subOptions =
        [
            WhenHealthy(StatType.CriticalDamage, 0.1f, 0.5f),
            WhenHealthy(StatType.CriticalDamage, 0.2f, 0.9f),
        ];
        _game.Item(Guard).subOptions = [WhenHealthy(StatType.CriticalDamage, 0.4f, 0.9f)];
        float usual = Stats.GetCalculateStat(StatType.CriticalDamage);
        _game.Give(Sun, Guard);
        _game.Wear(Sun, Guard);
        // At full health all three count: 0.1 + 0.2 + 0.4 = 0.7. At 70% both options of the first
        // piece still count by its threshold of 0.5, although the second one says 0.9, while the
        // other piece is out, which leaves 0.3. At 20% nothing is left.
        foreach ((float part, float more) in (ReadOnlySpan<(float, float)>)[(1, 0.7f), (0.7f, 0.3f), (0.2f, 0)])
        {
            Health.SetCurrentHealth(Health.MaxHp * part, 0);
            Assert.Equal(usual + more, Stats.GetCalculateStat(StatType.CriticalDamage), 4);
        }
    }

    [Fact]
    public void Equal_chances_add_up_to_a_certain_one()
    {
        _game.Item(Heart).subOptions = [Heals(0.6f), Heals(60)];
        _game.Give(Heart);
        _game.Wear(Heart);
        for (int blows = 0; blows < 20; blows++)
            Strike(isCritical: false);
        // Exactly 20 means that each blow fires and that the two options act as one. Fired
        // separately, they could flash twice for a blow.
        Assert.Equal(20, _flashed.Count);

        static EquipmentSubOption Heals(float chance) =>
            new()
            {
                specialEffectType = EquipmentSpecialEffectType.OnNormalAttackHealChance,
                triggerChance = chance,
                value = 0.02f,
            };
    }

    [Fact]
    public void A_piece_that_makes_steps_quicker_makes_attacks_quicker_too()
    {
        _game.Item(Sun).baseStats = [new() { statType = StatType.MoveSpeed, value = 0.1f }];
        _game.Item(Sun).subOptions = [];
        (_game.Item(Guard).baseStats, _game.Item(Guard).subOptions) = ([], [WhenHealthy(StatType.MoveSpeed, 0.1f)]);
        _game.Give(Sun, Guard);
        (float Move, float Attack) bare = Speeds();
        _game.Wear(Sun);
        (float Move, float Attack) byLine = Speeds();
        Assert.True(byLine.Move > bare.Move && byLine.Attack > bare.Attack);
        _game.Wear(Guard);
        Assert.Equal((true, byLine.Attack), (Speeds().Move > byLine.Move, Speeds().Attack));

        (float Move, float Attack) Speeds() =>
            (Stats.GetCalculateStat(StatType.MoveSpeed), Stats.GetCalculateStat(StatType.AttackSpeed));
    }

    /// <summary>
    /// Each blow has only a chance, so the loop goes on until the condition is there.
    /// </summary>
    [Theory]
    [InlineData(FlameEarring, StatusType.Burn)]
    [InlineData(Viper, StatusType.Poison)]
    [InlineData(Bolt, StatusType.Shock)]
    [InlineData(Frost, StatusType.Freeze)]
    public void A_blow_may_leave_something_behind(int piece, StatusType status)
    {
        _game.Give(piece);
        _game.Wear(piece);
        int blows = 0;
        for (; blows < 200 && _foe.ConditionHandler.HasActiveCondition(status) != true; blows++)
            Strike(isCritical: false);
        // At least one blow proves that the foe didn't have the condition beforehand.
        Assert.InRange(blows, 1, 100);
        // The loop stops at the first success, so there must be just one flash. The icon bears the
        // name of the item without its prefix: "equipment.x" gives "icons/x".
        Assert.Equal(["icons/" + _game.Item(piece).localizedName.Name["equipment.".Length..]], _flashed);
    }

    [Fact]
    public void A_blow_may_heal()
    {
        _game.Give(Heart);
        _game.Wear(Heart);
        // Far below the maximum, so that the healing isn't cut off.
        Health.SetCurrentHealth(10, 0);
        int blows = 0;
        for (; blows < 200 && _flashed.Count == 0; blows++)
            Strike(isCritical: false);
        // Healing is 2% of the maximum, rounded up and at least 1: with 120 it is 2.4, so 3, and
        // he ends at 13.
        Assert.Equal(10 + Math.Max(1, (int)MathF.Ceiling(Health.MaxHp * 0.02f)), Health.CurrentHp);
        Assert.InRange(blows, 1, 100);
    }

    [Fact]
    public void A_critical_hit_calls_the_next_one_but_not_in_its_own_wave()
    {
        _game.Give(MoonEarring);
        _game.Wear(MoonEarring);
        // Pushes his own critical rate far below zero. Each critical hit in the list then comes
        // from Strike or from the earring, never from luck.
        Stats.AddModifier(StatType.CriticalRate, new(-1000, ModifierType.Const, this, StatModifierLayer.Run));
        Enemy other = _game.Driver.Put<Enemy>("sparring-foe", 6, 6);
        List<bool> hits = [];
        _hero.AttackSystem.onAttackHit += (_, hit) => hits.Add(hit.IsCritical);
        AttackInstance attack = _hero.AttackSystem.GetAttackInstance(_hero.normalAttack);
        // The two blows that follow share this number and so count as one swing that strikes two
        // foes.
        int wave = attack.BeginHitWave();
        Strike(isCritical: true, wave: wave);
        Strike(other, isCritical: false, wave: wave);
        // The effect waits for the next hit as long as it takes.
        _game.Driver.Run(7);
        // That hit is critical and calls another one, since six seconds are over. The third one comes too soon.
        Strike(isCritical: false);
        Strike(isCritical: false);
        Strike(isCritical: false);
        // The first hit is forced. The second is in its wave and gets nothing. The third uses up
        // the waiting effect and calls another, which the fourth uses up without calling more, so
        // the fifth is plain. Two calls make two flashes.
        Assert.Equal([true, false, true, true, false], hits);
        Assert.Equal(2, _flashed.Count);
    }

    [Fact]
    public void A_critical_hit_sharpens_the_next_ones_for_a_while()
    {
        _game.Give(Feather);
        _game.Wear(Feather);
        float usual = Stats.GetCalculateStat(StatType.CriticalDamage);
        Strike(isCritical: true);
        _game.Driver.Run(2);
        Strike(isCritical: true);
        _game.Driver.Run(2.9f);
        // This is 4.9 seconds after the first hit but 2.9 after the second. The second one
        // therefore renewed the time, and as the bonus is still 0.25, it didn't add another.
        Assert.Equal(usual + 0.25f, Stats.GetCalculateStat(StatType.CriticalDamage), 4);
        _game.Driver.Run(0.2f);
        Assert.Equal(usual, Stats.GetCalculateStat(StatType.CriticalDamage), 4);
        Strike(isCritical: true);
        _game.Equipment.Unequip(EquipmentType.Earring);
        // Unequipping ends a running bonus at once. The value may even be lower than usual,
        // because that was measured with the earring's own stats.
        Assert.True(Stats.GetCalculateStat(StatType.CriticalDamage) <= usual);
        _game.Settle();
    }

    /// <summary>An option for an item of this game. The records of the table belong to all tests.</summary>
    static EquipmentSubOption WhenHealthy(StatType stat, float value, float part = 0.7f) =>
        new()
        {
            specialEffectType = EquipmentSpecialEffectType.HealthRatioAboveStatBuff,
            statType = stat,
            value = value,
            auxiliaryValue = part,
        };

    void Strike(bool isCritical) => Strike(_foe, isCritical);

    void Strike(bool isCritical, int wave) => Strike(_foe, isCritical, wave);

    /// <summary>
    /// The foe is healed first so that it outlives any number of blows. A false isCritical only
    /// means that nothing is forced: the hero's rate or a waiting effect can still make the hit
    /// critical. Wave 0 doesn't tie blows together, so two such blows in a row count as separate
    /// swings.
    /// </summary>
    void Strike(Enemy foe, bool isCritical, int wave = 0)
    {
        foe.HealthSystem.RestoreFullHealth();
        _hero.AttackSystem.OnTargetHit(
            foe.HealthSystem,
            _hero.normalAttack,
            default,
            default,
            isCritical ? [new(this, BonusType.OnetimeCritical, 0)] : null,
            hitWaveSerial: wave
        );
    }
}
