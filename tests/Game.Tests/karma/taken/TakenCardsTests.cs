/*
 * Takes cards, each a gain with a price, and compares the hero, the enemies and the save before
 * and after floors pass, curses are purified, a run is loaded or a card throws. The constructor
 * waits for the room, so that there is an active hero to work on. Most tests go through Take,
 * which looks up both halves by id and hands them to the manager's Cards, whose answer tells
 * whether the card was accepted. Expected amounts are read from the catalog by Card, so a change
 * of balance there doesn't break the sums.
 */
using Engine;
using Xunit;

/// <summary>Takes cards on the first floor of a stage.</summary>
public sealed class TakenCardsTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("stage");
    readonly SaveLoadDataManager _save;
    readonly KarmaManager _karma;

    public TakenCardsTests()
    {
        (_save, _karma) = (_driver.Find<SaveLoadDataManager>(), _driver.Find<KarmaManager>());
        _driver.WaitForRoom();
    }

    /// <summary>
    /// Looked up at each use instead of kept, because starting the saved room can put another hero
    /// in place of the first.
    /// </summary>
    static Player Hero => GameManager.Instance.ActivePlayer;

    /// <summary>What is read beside the room, where it hides nobody.</summary>
    string Note => _driver.Find<FixedCanvasManager>().panels.battlePanelRoot.firstNote.Value;

    /// <summary>
    /// Attack, maximum health and the enemies' multiplier in one text, so that one comparison
    /// covers all three. The attack has to stay first, since it is cut out again with Split.
    /// </summary>
    string Numbers =>
        $"{Hero.AttributeSystem.GetCalculateStat(StatType.Attack)} {Hero.MaxHp} {_karma.EnemyAttackMultiplier:0.00}";

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_gain_stays_and_its_price_ends_with_the_floors()
    {
        string before = Numbers;
        int told = 0;
        _karma.OnNegativeProgressChanged += () => told++;
        Assert.True(Take("KarmaPositiveMaxHpBoostEffect_G1", "KarmaNegativeAttackReductionEffect_G3", floors: 2));
        // This is how the numbers would read with the gain alone: the attack from before, the new
        // health and untouched enemies. That it differs from what is paid proves that the price is
        // at work.
        string gained = $"{before.Split(' ')[0]} {Hero.MaxHp} 1.00",
            paid = Numbers;
        Assert.NotEqual(gained, paid);
        Assert.True(Take("KarmaPositiveAttackBoostEffect_G3", "KarmaNegativeEnemyAttackBoostEffect_G2", floors: 2));
        // The same pair of gain and price is refused while the first one is held, so the
        // multiplier below contains the boost once.
        Assert.False(Take("KarmaPositiveAttackBoostEffect_G3", "KarmaNegativeEnemyAttackBoostEffect_G2", floors: 2));
        float stronger = 1 + Card<KarmaNegativeEnemyAttackBoostEffect>(grade: 2).boostPercent;
        Assert.Equal(stronger, _karma.EnemyAttackMultiplier, 0.001f);

        // From 0 to 0 no floor has passed. The first step to 1 counts and is told, its repetition
        // is ignored, and the step to 2 ends both prices of two floors, which makes two notices in
        // all.
        _karma.AdvanceNegativeKarmaFloor(0, 0);
        _karma.AdvanceNegativeKarmaFloor(0, 1);
        _karma.AdvanceNegativeKarmaFloor(0, 1); // Entered twice.
        Assert.Equal((1, stronger), (told, _karma.EnemyAttackMultiplier));
        _karma.AdvanceNegativeKarmaFloor(1, 2);
        Assert.Equal((2, 1f, 0), (told, _karma.EnemyAttackMultiplier, _karma.Cards.Curses.Count));
        // The whole bonus arrives in the attack, which also shows that the first card's price no
        // longer lowers it.
        Assert.Equal(
            Card<KarmaPositiveAttackBoostEffect>(grade: 3).bonusAttack,
            Hero.AttributeSystem.GetCalculateStat(StatType.Attack) - int.Parse(before.Split(' ')[0])
        );
        Assert.Equal(2, _karma.Cards.Gains.Count);
    }

    /// <summary>Another curse goes on meanwhile.</summary>
    [Fact]
    public void Whoever_is_rid_of_a_curse_reads_which()
    {
        Take("KarmaPositiveAttackBoostEffect_G1", "KarmaNegativeEnemyAttackBoostEffect_G1", floors: 1);
        Take("KarmaPositiveAttackBoostEffect_G2", "KarmaNegativeBlockActiveSkillEffect_G3", floors: 1);
        // This curse lasts a floor longer than the other two, so it must be missing from the note.
        Take("KarmaPositiveAttackBoostEffect_G3", "KarmaNegativeMaxHpReductionEffect_G1", floors: 2);
        Game.Of<Texts>().Language = "en";
        _karma.AdvanceNegativeKarmaFloor(0, 1);
        // The boost is a fraction and the note shows whole percent: 0.1 would read as 10.
        int percent = (int)MathF.Round(100 * Card<KarmaNegativeEnemyAttackBoostEffect>(grade: 1).boostPercent);
        WaitForNote($"Over at last:\n+{percent}% Foes' attack\nNo skill");
        Assert.Empty(_driver.FindAll<InGameMessageView>());
    }

    [Fact]
    public void Curses_that_end_one_soon_after_the_other_are_told_one_after_the_other()
    {
        Take("KarmaPositiveAttackBoostEffect_G1", "KarmaNegativeMaxHpReductionEffect_G1", floors: 1);
        Take("KarmaPositiveAttackBoostEffect_G2", "KarmaNegativeBlockActiveSkillEffect_G3", floors: 2);
        Game.Of<Texts>().Language = "en";
        _karma.AdvanceNegativeKarmaFloor(0, 1);
        // The first note is still fresh after 1.5 seconds when the second curse ends. The second
        // has to get a note of its own, without the words of the first.
        _driver.Run(1.5f);
        _karma.PurifyAllAcquiredNegativeKarma(Hero);
        WaitForNote("Over at last:\nNo skill");
        // The same may end again.
        Take("KarmaPositiveAttackBoostEffect_G3", "KarmaNegativeBlockActiveSkillEffect_G3", floors: 2);
        // The text must be gone before the same curse ends again, or the last wait would be met by
        // the note that is already there.
        WaitForNote("");
        _karma.PurifyAllAcquiredNegativeKarma(Hero);
        WaitForNote("Over at last:\nNo skill");
    }

    [Fact]
    public void What_ended_with_the_run_is_not_told_in_the_camp()
    {
        Take("KarmaPositiveAttackBoostEffect_G2", "KarmaNegativeBlockActiveSkillEffect_G3", floors: 1);
        _karma.AdvanceNegativeKarmaFloor(0, 1);
        GameManager.Instance.Camp.Build(CampHub.Lobby);
        // Looks every 0.1 seconds for 3 seconds, so that a note which shows up late or briefly is
        // caught as well.
        for (int part = 0; part < 30; part++)
        {
            _driver.Run(0.1f);
            Assert.DoesNotContain("끝난 대가", Note);
        }
    }

    [Fact]
    public void A_hero_that_is_made_anew_has_the_same_cards_once()
    {
        Take("KarmaPositiveAttackBoostEffect_G2", "KarmaNegativeEnemyAttackBoostEffect_G1", floors: 3);
        Take("KarmaPositiveMaxHpBoostEffect_G2", "KarmaNegativeMaxHpReductionEffect_G1", floors: 0);
        string before = Numbers;
        // Loading has to undo what is applied before it applies the saved cards, or each pass
        // would add the same gains and prices once more.
        for (int time = 0; time < 2; time++)
            _karma.LoadFromRuntime(Hero);
        Assert.Equal(before, Numbers);
        // The same holds when the save is read back and the room is started from it, with a hero
        // that has to get the cards anew.
        _save.LoadSaveIntoRuntime();
        GameManager.Instance.StartSavedRoom();
        Assert.Equal(before, Numbers);
    }

    /// <summary>A blessing enlarges what the hero throws, too.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Card_and_blessing_add_up_also_after_a_load(bool isCardFirst)
    {
        const string Larger = "KarmaPositiveProjectileSizeDamageEffect_G2";
        // Both orders are tried, because whichever comes second must add to the scale and not
        // overwrite it.
        if (isCardFirst)
            Take(Larger, "KarmaNegativeEnemyAttackBoostEffect_G1", floors: 3);
        var spray = new BlessInstance(_driver.Content.Get<Bless>("enlargement-spray"), 1);
        spray.ForceSetTag(BlessTag.Scale);
        _driver.Lay(0, spray);
        float byBlessing = spray.BaseData.buffEffect.possibleConditions[0].ValueAt(0).Value,
            byCard = Card<KarmaPositiveProjectileSizeDamageEffect>(grade: 2).scaleBonus;
        if (!isCardFirst)
            Take(Larger, "KarmaNegativeEnemyAttackBoostEffect_G1", floors: 3);
        Assert.Equal(byBlessing + byCard, Hero.AttributeSystem.ProjectileScaleBonus, 0.001f);
        // The checkpoint has to contain both the card and the blessing before the load, as the
        // room is then built from it alone.
        _save.SaveRuntimeCheckpointAtGateway(immediate: true);
        _save.LoadSaveIntoRuntime();
        GameManager.Instance.StartSavedRoom();
        _driver.Run(0.6f);
        Assert.Equal(byBlessing + byCard, Hero.AttributeSystem.ProjectileScaleBonus, 0.001f);
    }

    [Fact]
    public void What_a_limit_has_cut_is_not_taken_from_the_others()
    {
        // The chances add up to 1.3, which is more than certain. If 0.7 were taken from a sum
        // already cut to 1, 0.3 would be left, but the first card's full 0.6 must remain.
        KarmaPositiveStackDoubleGainEffect first = new() { chance = 0.6f },
            second = new() { chance = 0.7f };
        first.Apply(Hero);
        second.Apply(Hero);
        second.CleanUp(Hero);
        Assert.Equal(0.6f, Hero.AttributeSystem.StackDoubleGainChance, 0.001f);
        // These effects were applied directly and not through the manager's cards, so the test has
        // to take the first one back itself.
        first.CleanUp(Hero);
    }

    [Fact]
    public void Purifying_takes_the_curses_and_leaves_the_gains()
    {
        Take("KarmaPositiveAttackBoostEffect_G2", "KarmaNegativeEnemyAttackBoostEffect_G1", floors: 3);
        Take("KarmaPositiveMaxHpBoostEffect_G2", "KarmaNegativeMaxHpReductionEffect_G1", floors: 0);
        // Makes sure that a curse was working at all, or the multiplier of 1 after the
        // purification would prove nothing.
        Assert.NotEqual(1, _karma.EnemyAttackMultiplier);
        _karma.PurifyAllAcquiredNegativeKarma(Hero);
        Assert.Equal((1f, 0, 2), (_karma.EnemyAttackMultiplier, _karma.Cards.Curses.Count, _karma.Cards.Gains.Count));
    }

    [Fact]
    public void Without_its_cards_a_run_has_neither_gains_nor_blocked_skills()
    {
        Take("KarmaPositiveAttackBoostEffect_G2", "KarmaNegativeEnemyAttackBoostEffect_G1", floors: 3);
        // Two blocks are registered and neither is released by hand. Clearing the cards must lift
        // both.
        for (int block = 0; block < 2; block++)
            _karma.RegisterActiveSkillUseBlock();
        Assert.True(_karma.IsActiveSkillUseBlocked);
        _save.ClearAcquiredKarmaCards();
        Assert.False(_karma.IsActiveSkillUseBlocked);
        Assert.Equal((0, 0), (_karma.Cards.Gains.Count, _save.Player1.acquiredKarmaCards.Count));
    }

    [Fact]
    public void A_weaker_card_of_the_same_kind_takes_nothing_away()
    {
        (float, float) Work() =>
            (
                MathF.Round(BlessingTimeHelper.GlobalTimeScale, 2),
                Hero.AttributeSystem.AttackSpeedOvercapToAttackConversionRate
            );
        // The stronger card of each kind comes first, so that a weaker one which overwrote it
        // would be noticed.
        foreach (
            string gain in (string[])
                [
                    "KarmaPositiveCosmicClockEffect_G3",
                    "KarmaPositiveCosmicClockEffect_G1",
                    "KarmaPositiveFixedAttackSpeedConvertToAttackEffect_G2",
                    "KarmaPositiveFixedAttackSpeedConvertToAttackEffect_G1",
                ]
        )
            Assert.True(Take(gain, "KarmaNegativeEnemyAttackBoostEffect_G1", floors: 3));
        // The two kinds combine differently: the clocks add up their percentages, while of the
        // conversion rates the higher one, from grade 2, counts alone.
        float clocks =
            Card<KarmaPositiveCosmicClockEffect>(grade: 3).timeAccelerationPercent
            + Card<KarmaPositiveCosmicClockEffect>(grade: 1).timeAccelerationPercent;
        (float, float) both = (
            MathF.Round(1 + clocks, 2),
            Card<KarmaPositiveFixedAttackSpeedConvertToAttackEffect>(grade: 2).conversionRate
        );
        Assert.Equal(both, Work());
        _karma.LoadFromRuntime(Hero);
        Assert.Equal(both, Work());
        // Without cards, time runs at 1 and nothing is converted, so no part of the weaker cards
        // may stay behind either.
        _karma.CleanUpAppliedEffects();
        Assert.Equal((1, 0), Work());
    }

    /// <summary>Otherwise the offer, which comes back, would do the same again.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_card_that_fails_leaves_nothing_behind(bool isGainBroken)
    {
        string before = Numbers;
        // In one case the gain throws after it has already raised the attack. In the other the
        // gain has worked and the price throws after changing the enemies. Take must answer false
        // and undo both halves, and neither list of the save may hold the card.
        Assert.False(
            _karma.Cards.Take(
                isGainBroken ? new BrokenGain() : new KarmaPositiveMaxHpBoostEffect { bonusMaxHp = 0.2f },
                isGainBroken
                    ? new KarmaNegativeEnemyAttackBoostEffect { boostPercent = 0.1f }
                    : new BrokenPrice { effectId = "price" },
                1,
                3
            )
        );
        Assert.Equal(
            (before, 0, 0),
            (Numbers, _save.Runtime.acquiredKarmaCards.Count, _save.Player1.acquiredKarmaCards.Count)
        );
        // A clean-up afterwards must find nothing left to undo, or it would take the same amounts
        // away twice.
        _karma.CleanUpAppliedEffects();
        Assert.Equal(before, Numbers);
        Assert.Contains("could not be taken", Assert.Single(_driver.Log.Errors));
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void A_curse_that_can_not_come_back_leaves_the_gain_of_its_card()
    {
        // Adding the price to the catalog lets GetEffectById find it, both when the card is taken
        // and when it is loaded.
        _karma.cardCatalog.groups.Add(new() { negatives = [new ForgottenPrice { effectId = "forgotten" }] });
        Assert.True(Take("KarmaPositiveAttackBoostEffect_G2", "forgotten", floors: 3));
        string before = Numbers;
        // The price throws here, because the card is no longer new. The gain must be applied all
        // the same, and the failure is logged.
        _karma.LoadFromRuntime(Hero);
        Assert.Equal(before, Numbers);
        Assert.Contains("was not restored", Assert.Single(_driver.Log.Errors));
        _driver.Log.Errors.Clear();
    }

    /// <summary>The card then does the same when the game was closed in between.</summary>
    [Fact]
    public void A_card_draws_the_same_each_time_that_its_offer_is_answered()
    {
        // The key of the offer is set just while the card is taken. Clearing the cards afterwards
        // lets the same gain be taken again for the next draw.
        int Draw(string offer)
        {
            _karma.Chance.OfferKey = offer;
            var gain = new DrawingGain { effectId = "gain" };
            Assert.True(_karma.Cards.Take(gain, new KarmaNegativeEnemyAttackBoostEffect { boostPercent = 0.1f }, 1, 3));
            _karma.Chance.OfferKey = "";
            _save.ClearAcquiredKarmaCards();
            return gain.Drawn;
        }

        // The four draws run in the order a, b, a, b. A number that depended on how many were
        // drawn before would differ between the two pairs.
        Assert.Equal((Draw("a"), Draw("b")), (Draw("a"), Draw("b")));
        Assert.NotEqual(Draw("a"), Draw("b"));
        Assert.False(_karma.TryCreateDeterministicEffectRandom("gain", out _));
    }

    /// <summary>
    /// The id is the name of the type and the grade, as in KarmaPositiveAttackBoostEffect_G3, so
    /// renaming an effect class without its id breaks the lookup.
    /// </summary>
    T Card<T>(int grade)
        where T : KarmaCardEffect => (T)_karma.GetEffectById($"{typeof(T).Name}_G{grade}");

    /// <summary>
    /// Compares the whole text, so a note with one more or one fewer line doesn't end the wait,
    /// which fails after 12 seconds.
    /// </summary>
    void WaitForNote(string words) => _driver.StepUntil(() => Note == words, maxSeconds: 12);

    bool Take(string gain, string price, int floors) =>
        _karma.Cards.Take(
            (KarmaPositiveEffect)_karma.GetEffectById(gain),
            (KarmaNegativeEffect)_karma.GetEffectById(price),
            1,
            floors
        );

    /// <summary>
    /// Changes the attack before it throws, so that there is something to roll back.
    /// </summary>
    public sealed class BrokenGain : KarmaPositiveEffect
    {
        public override void Begin(WorkingCard card)
        {
            card.SetStat(StatType.Attack, ModifierType.Const, 50);
            throw new InvalidOperationException("broken");
        }
    }

    public sealed class BrokenPrice : KarmaNegativeEffect
    {
        public override void Begin(WorkingCard card)
        {
            card.ChangeEnemies(attack: 1);
            throw new InvalidOperationException("broken");
        }
    }

    /// <summary>
    /// Begins well on a card just taken and throws on one that is restored, which IsNew tells
    /// apart.
    /// </summary>
    public sealed class ForgottenPrice : KarmaNegativeEffect
    {
        public override void Begin(WorkingCard card)
        {
            if (!card.IsNew)
                throw new InvalidOperationException("broken");
        }
    }

    public sealed class DrawingGain : KarmaPositiveEffect
    {
        public int Drawn { get; private set; }

        public override void Begin(WorkingCard card)
        {
            // During Begin, chance is handed out for the effect that is being taken and refused
            // for any other id.
            Assert.False(KarmaManager.Instance.TryCreateDeterministicEffectRandom("other", out _));
            Assert.True(KarmaManager.Instance.TryCreateDeterministicEffectRandom(EffectId, out IChance? chance));
            Drawn = chance.Next(0, 1_000_000);
        }
    }
}
