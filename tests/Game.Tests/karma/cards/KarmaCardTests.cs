/*
 * Tests the cards of the real content: what they change and give back, what their texts say, when
 * they are offered and by which ids they are found. Karma and Catalog read the running manager, so
 * they need the game that _ground has started. Availability depends on the current purse, curses,
 * blessings and taken cards. The tests about offers therefore change that state step by step and
 * compare the lists before and after, which makes the order of their lines matter.
 */
using System.Reflection;
using Engine;
using Xunit;

public sealed class KarmaCardTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground");

    static KarmaManager Karma => KarmaManager.Instance;
    static KarmaCardCatalog Catalog => Karma.cardCatalog;

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void Every_card_that_ends_takes_back_what_it_has_changed()
    {
        Player hero = _ground.Put<Player>("warrior", 3, 3);
        foreach (KarmaCardEffect card in _ground.Content.All<KarmaCardEffect>())
        {
            // Read anew for each card, since the same hero gets them all and some changes may stay
            // with him.
            string before = Numbers(hero);
            card.Apply(hero);
            // Only cards of the tutorial pool have to show a change at once.
            if (card.IncludeInTutorialKarmaOfferPool())
                Assert.True(before != Numbers(hero), $"{card} changes nothing.");
            card.CleanUp(hero);
            // Only cards that are applied again on respawn must give everything back. The card
            // stands in the pair so that a failure names it.
            if (card.ReapplyOnRespawn)
                Assert.Equal((card, before), (card, Numbers(hero)));
            // A brace left in the text would be a placeholder that got no value.
            Assert.DoesNotContain("{", card.GetDescription());
        }
    }

    [Theory]
    [InlineData("KarmaPositiveAttackBoostEffect_G2", 1)]
    [InlineData("KarmaNegativeAttackReductionEffect_G2", -1)]
    public void A_card_for_attack_says_what_the_hero_will_see(string name, int sign)
    {
        Player hero = _ground.Put<Player>("warrior", 3, 3);
        // With 40 percent already on the hero, a card's raw number and the change on his display
        // can differ. The text must name the change.
        hero.AttributeSystem.AddModifier(
            StatType.Attack,
            new(0.4f, ModifierType.Percent, this, StatModifierLayer.Meta)
        );
        float before = hero.AttributeSystem.GetStatDisplayValue(StatType.Attack);
        var card = _ground.Content.Get<KarmaCardEffect>(name);
        object told = card.GetDescriptionArguments()![0]; // These two have a number.
        card.Apply(hero);
        // The number told is positive for both cards, so the sign turns it into a loss for the
        // reduction. The cast only accepts a boxed float; a boxed int would throw.
        Assert.Equal(sign * (float)told, hero.AttributeSystem.GetStatDisplayValue(StatType.Attack) - before);
    }

    [Fact]
    public void No_card_promises_something_for_curses_to_a_board_without_them()
    {
        // Two curses, then one, then none. What disappears at the first step needs two curses, and
        // what disappears at the second needs one.
        string[] all = Offered(2),
            one = Offered(1),
            none = Offered(0);
        Assert.Equal(["KarmaPositiveCleanseCurseEffect_G2"], all.Except(one));
        Assert.Equal(
            [
                "KarmaPositiveCleanseCurseEffect_G1",
                "KarmaPositiveDefencePerCursedSlotEffect_G3",
                "KarmaPositiveHealOnCurseCleansedEffect_G1",
            ],
            one.Except(none).Order()
        );

        // Sets the curses of the running board and lists the gains at once. A query left
        // unevaluated would see the curses of a later call.
        string[] Offered(int curses)
        {
            BingoManager.Instance.Curses.InitializeCursedSlots(curses, notifyBoardUpdated: false);
            return
            [
                .. Catalog
                    .GetAllPositives()
                    .Where(gain => gain.IsAvailableForPlayerType(PlayerType.Warrior))
                    .Select(gain => gain.Name),
            ];
        }
    }

    /// <summary>Players paid for more gold with an empty purse, and for the end of curses that they hadn't.</summary>
    [Fact]
    public void Gains_that_change_what_the_hero_has_come_only_when_he_has_enough()
    {
        Player hero = _ground.Put<Player>("warrior", 3, 3);
        SaveLoadDataManager.InventoryRuntime bag = SaveLoadDataManager.Instance.Runtime.inventory;
        (bag.gold, bag.keys, bag.pickaxes) = (18, 0, 0);
        // Each list differs from the one before by a small change: gold from 18 to 20 with a first
        // key and pickaxe, then ten pickaxes and a curse that is already over, then a curse that
        // lasts.
        string[] poor = Offered();
        (bag.gold, bag.keys, bag.pickaxes) = (20, 1, 1);
        string[] better = Offered();
        bag.pickaxes = 10;
        List<KarmaCardSaveData> taken = SaveLoadDataManager.Instance.Runtime.acquiredKarmaCards;
        // This curse is over as soon as it has taken the pickaxes.
        taken.Add(new() { negativeId = "KarmaNegativeLosePickaxeEffect_G1" });
        string[] rich = Offered();
        taken.Add(
            new()
            {
                positiveId = "KarmaPositiveMaxHpBoostEffect_G1",
                negativeId = "KarmaNegativeMaxHpReductionEffect_G1",
            }
        );
        string[] cursed = Offered();
        Assert.Equal(
            [
                "KarmaPositiveDoubleKeyGainEffect_G1",
                "KarmaPositiveDoublePickaxeGainEffect_G1",
                "KarmaPositiveGrantGoldMultiplierEffect_G2",
            ],
            better.Except(poor).Order()
        );
        Assert.Equal(
            ["KarmaPositiveConvertPickaxesToGoldEffect_G1", "KarmaPositiveConvertPickaxesToResonanceEffect_G1"],
            rich.Except(better).Order()
        );
        // Only the lasting curse brings the gain that lifts one. The spent pickaxe price was
        // already on the list for rich and didn't bring it.
        Assert.Equal(["KarmaPositivePurifyNegativeKarmaEffect_G3"], cursed.Except(rich));
        // No blessing has been laid here, so gains that need Oblivion ones stay away.
        Assert.DoesNotContain(cursed, static name => name.Contains("Oblivion", StringComparison.Ordinal));

        string[] Offered() =>
            [
                .. Catalog
                    .GetAllPositives()
                    .Where(gain => gain.IsAvailableForPlayerType(hero.playerType))
                    .Select(gain => gain.Name),
            ];
    }

    /// <summary>Players took cards for a key that they hadn't, and paid nothing.</summary>
    [Fact]
    public void No_price_is_offered_that_takes_what_the_hero_has_not()
    {
        Player hero = _ground.Put<Player>("warrior", 3, 3);
        SaveLoadDataManager.InventoryRuntime bag = SaveLoadDataManager.Instance.Runtime.inventory;
        (bag.gold, bag.keys, bag.pickaxes) = (0, 0, 0);
        // Asks for far more curses than the nine slots can hold, so there is no room for another
        // and AddCurse can't be offered.
        BingoManager.Instance.Curses.InitializeCursedSlots(100, notifyBoardUpdated: false);
        string[] poor = Offered();
        (bag.gold, bag.keys, bag.pickaxes) = (4, 1, 2);
        // Four gold are enough to lose a percentage, but LoseGold comes only with the fifth.
        string[] better = Offered();
        bag.gold = 5;
        BingoManager.Instance.Curses.InitializeCursedSlots(0, notifyBoardUpdated: false);
        Assert.Equal(["LoseGoldPercent", "LoseKey", "LosePickaxe"], better.Except(poor).Order());
        string[] free = Offered();
        Assert.Equal(["AddCurse", "LoseGold"], free.Except(better).Order());
        // A single blessing on the board is enough for both prices that take or change blessings.
        _ground.Lay(0, new(_ground.Content.All<Bless>().First(), 1));
        Assert.Equal(["AllBlessingTagsChange", "RemoveRandomBlessing"], Offered().Except(free).Order());

        // Shortens "KarmaNegativeLoseKeyEffect_G1" to "LoseKey", so that the grades of one price
        // count once.
        string[] Offered() =>
            [
                .. Catalog
                    .normalProfile!.GetCandidates()
                    .Where(price => price.IsAvailableForPlayerType(hero.playerType))
                    .Select(static price => price.Name.Replace("KarmaNegative", "").Split("Effect")[0])
                    .Distinct(),
            ];
    }

    /// <summary>
    /// They shoot for as long as a press is held, and have no charge that could grow, end sooner or pause.
    /// </summary>
    [Theory]
    [InlineData(PlayerType.Archer)]
    [InlineData(PlayerType.Silvia)]
    public void Who_charges_no_skill_is_offered_only_those_gains_for_one_that_make_him_stronger(PlayerType type)
    {
        KarmaPositiveEffect[] gains =
        [
            .. Catalog.GetAllPositives().Where(gain => gain.Name.Contains("Charge") || gain.Name.Contains("Skill")),
        ];
        // Assert.All passes on an empty list, so a change of names could otherwise empty this test
        // unnoticed.
        Assert.True(gains.Length > 7);
        Assert.All(gains, gain => Assert.True(gain.IsAvailableForPlayerType(PlayerType.Warrior)));
        int usual = Shoot(null);
        // Must hold in both directions: a gain that adds damage is offered, and one that adds none
        // is not.
        Assert.All(gains, gain => Assert.Equal(Shoot(gain) > usual, gain.IsAvailableForPlayerType(type)));

        // Measures the damage of eight seconds with the key held. Each call has its own ground and
        // no criticals, so that only the gain can make a difference; null gives the usual damage.
        int Shoot(KarmaPositiveEffect gain)
        {
            using var ground = GameDriver.Start("ground").LayFloor(3, 8);
            Player hero = ground.PutHero<Player>(Heroes.TemplateOf(type));
            hero.StrikeWithoutCriticals();
            Enemy foe = ground.PutTarget(0, 3);
            ground.BeginFight(foe);
            gain?.Apply(hero);
            return foe.LossDuring(() => ground.Press(Key.W, 8));
        }
    }

    /// <summary>One hero's card would begin with what another one has left there.</summary>
    [Fact]
    public void No_card_remembers_anything_in_its_record()
    {
        // Reflection doesn't return the private fields of a base class, so the loop climbs from
        // each card to ContentRecord and reads what every class declares itself. Fields that can
        // still be written after construction are reported.
        const BindingFlags Own = BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        var kept = new HashSet<string>();
        foreach (KarmaCardEffect card in _ground.Content.All<KarmaCardEffect>())
            for (Type type = card.GetType(); type != typeof(ContentRecord); type = type.BaseType)
                kept.UnionWith(
                    type.GetFields(Own)
                        // Values that a class hands to its base end with a P.
                        .Where(field => !field.IsInitOnly && !field.Name.EndsWith(">P", StringComparison.Ordinal))
                        .Select(field => $"{type.Name}.{field.Name}")
                );
        Assert.Empty(kept);
    }

    /// <summary>Saves of every version find their cards.</summary>
    [Theory]
    [InlineData("KarmaPositiveAttackBoostEffect_G2", "KarmaPositiveAttackBoostEffect_G2")]
    [InlineData("karma_atkspdfixed_actionspdtoatk_g2", "KarmaPositiveFixedAttackSpeedConvertToAttackEffect_G2")]
    [InlineData("Karma_CosmicClock_G3", "KarmaPositiveCosmicClockEffect_G3")]
    [InlineData("Karma_CosmicClock_G4", null)]
    [InlineData("Karma_", null)]
    [InlineData("", null)]
    public void A_card_is_found_by_any_name_that_it_ever_had(string id, string? found) =>
        Assert.Equal(found, Karma.GetEffectById(id)?.Name);

    /// <summary>
    /// The values of the map are present names. One that is misspelt would leave old saves without
    /// their card.
    /// </summary>
    [Fact]
    public void Every_old_name_on_the_list_leads_to_a_card() =>
        Assert.All(KarmaCardCatalog.LegacyIdMap.Values, name => Assert.Equal(name, Karma.GetEffectById(name)?.Name));

    [Fact]
    public void A_retired_card_is_known_but_not_offered()
    {
        var old = new KarmaPositiveAttackBoostEffect { effectId = "old", bonusAttack = 5 };
        Catalog.retiredPositives.Add(old);
        // The search ignores case and includes retired cards, so saves that hold one still find
        // it, while the list for offers leaves it out.
        Assert.Equal(
            (old, true, false),
            (Catalog.FindById("OLD"), Catalog.IsRetired(old), Catalog.GetAllPositives().Contains(old))
        );
    }

    /// <summary>
    /// Includes the factors of the foes, since some cards change nothing on the hero himself.
    /// </summary>
    static string Numbers(Player hero) =>
        $"{string.Join(" ", Traces.Of(hero, countsComponents: false))} {Karma.Enemies.Factors}";
}
