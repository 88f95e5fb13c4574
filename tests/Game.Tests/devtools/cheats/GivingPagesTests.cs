/*
 * Drives the pages for enemies, karma cards and blessings by key, search field and click, in a run
 * on a stage, and checks the effect in the game itself. Search opens a page and narrows it, after
 * which a test presses a cell and reads the room, the taken cards or the blessing board. The
 * driver is new for each test, and the constructor waits for the run, because hero and room are
 * read from the running game.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>Whoever opens the panel for the first time finds what he wants, and it is there.</summary>
public sealed class GivingPagesTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("stage", isDeveloper: true, language: "en");

    public GivingPagesTests() => _driver.StepUntil(static () => Whereabouts.IsInRun, 5);

    static Player Hero => GameManager.Instance.ActivePlayer;
    static TakenCards Cards => KarmaManager.Instance.Cards;
    List<PanelCell> Cells => _driver.CellsOfPanel();
    /// <summary>
    /// Cells without a picture are passed over. It is looked up anew at each use, so it follows the
    /// latest search, which must have narrowed the page to the wanted card.
    /// </summary>
    PanelCell FirstCard => Cells.First(cell => cell.picture is not null);

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Three_skeletons_come_by_three_presses()
    {
        // Counts the living ones now, so it must be called before and after the presses.
        int Skeletons() =>
            GameManager.Instance.CurrentRoom.SpawnedEnemies.Count(enemy =>
                enemy is { enemyType: EnemyType.Skeleton, IsDie: false }
            );
        int before = Skeletons();
        // Capitals and a space at the end must not keep the search from finding "Skeleton".
        Search(Key.F6, "SKEL ");
        for (int times = 0; times < 3; times++)
            _driver.PressInPanel(Key.F6, "cheat.enemy", "Skeleton", EnemyType.Skeleton);
        Assert.Equal(before + 3, Skeletons());
        // A search without a match must say so, and FindInPanel throws if that line is missing.
        Search(Key.F6, "nobody is called so");
        _driver.FindInPanel("cheat.nothing_found");
    }

    [Fact]
    public void A_blessing_waits_to_be_laid_with_the_tag_that_was_pressed()
    {
        Bless blessing = DataManager
            .Instance.ItemDB.GetItemsByCategory(ItemCategory.Blessing)
            .OfType<Bless>()
            .First(one => one.itemID == 1002);
        // The blessing is searched by its number, and the same number helps to tell its button
        // from others with the tag.
        Search(Key.F8, "1002");
        _driver.PressInPanel(Key.F8, "cheat.blessing.tag", "Oblivion", "1002");
        AssertWaits(blessing, BlessTag.Oblivion);
    }

    [Fact]
    public void A_number_and_enter_bring_a_blessing_but_digits_in_the_search_do_not()
    {
        Search(Key.F8, "1");
        // The field still has the focus, so this digit belongs to the search and must not appear
        // as a number of its own.
        _driver.Press(Key.Digit9);
        Assert.DoesNotContain(Cells, cell => cell.label.Value == "9");
        _driver.Press(Key.Enter); // Leaves the field.
        // The row and the pad of digits are mixed on purpose. The keys build 10022, Backspace
        // makes it 1002, and Enter asks for that blessing.
        foreach (Key key in (Key[])[Key.Digit1, Key.Pad0, Key.Digit0, Key.Digit2, Key.Digit2, Key.Backspace, Key.Enter])
            _driver.Press(key);
        AssertWaits(DataManager.Instance.ItemDB.GetItemByID(1002), null);
    }

    [Fact]
    public void Karma_cards_work_at_once_and_a_swipe_takes_none()
    {
        KarmaPositiveEffect gain = KarmaManager
            .Instance.GetPositiveEffectsForCheat()
            .First(card => card.Name == "KarmaPositiveAttackBoostEffect_G2");
        KarmaNegativeEffect price = KarmaManager
            .Instance.GetNegativeEffectsForCheat()
            .First(card => card.Name == "KarmaNegativeAttackReductionEffect_G1");
        float attack = Hero.AttackDamage;
        Search(Key.F7, gain.EffectId);
        Vector2 place = _driver.PlaceOf(FirstCard);
        // The drag begins on the card itself, so a press that counted on touch alone would take
        // it.
        _driver.Drag(place, place + new Vector2(0, 60));
        Assert.Empty(Cards.Gains);
        _driver.Click(FirstCard);
        Assert.Equal(gain.EffectId, Assert.Single(Cards.Gains));
        Assert.True(Hero.AttackDamage > attack);
        // Kept to show that a second click on a card already taken does not add its bonus again.
        float once = Hero.AttackDamage;
        _driver.Click(FirstCard);
        Assert.Equal(once, Hero.AttackDamage);
        Search(Key.F7, price.Name);
        _driver.Click(FirstCard);
        Assert.Equal(price.EffectId, Assert.Single(Cards.Curses));
        // The curse is compared with the attack after the gain, not with the first value.
        Assert.True(Hero.AttackDamage < once);
    }

    void Search(Key page, string text)
    {
        _driver.Press(page);
        TextField field = _driver.Find<CheatScreen>().page.Object.GetInChildren<TextField>();
        _driver.Click(field);
        // Emptied first, or the new text would be added to that of an earlier search.
        field.Written = "";
        _driver.Type(text);
        _driver.Run(0.1f);
    }

    /// <summary>
    /// Expects the panel to have closed by itself and the board to hold the very item of the
    /// database, not one that is merely equal. With a null tag the tags are not checked.
    /// </summary>
    void AssertWaits(Item? blessing, BlessTag? tag)
    {
        Assert.False(CheatManager.IsAnyPanelOpen);
        _driver.Run(0.5f);
        var board = Assert.IsType<BlessBingoPopup>(UIManager.Instance.CurrentOpenPopup);
        BlessInstance? waiting = board.SourceBlessSlot.GetCurrentBless();
        Assert.Same(blessing, waiting.BaseData);
        if (tag is { } wanted)
            Assert.Contains(wanted, waiting.ActiveTags);
    }
}
