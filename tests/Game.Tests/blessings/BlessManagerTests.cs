/*
 * Checks how blessings enter and leave a run: which ids the offers leave out, what confirming a
 * placement does to the hero's blessings and the saved run, and what a reload brings back. Most
 * tests use the shared field, a board game that xUnit builds afresh for each test case and
 * disposes after it. They lay blessings through it or call the managers directly, then read the
 * owned blessings and the runtime save. The reload test makes two games over one set of files
 * instead, and the first must have finished saving before the second starts.
 */
using System.Globalization;
using Xunit;
using static BlessTag;

public sealed class BlessManagerTests : IDisposable
{
    readonly BoardGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_run_offers_what_it_has_not_given_yet()
    {
        // NeverOffered is the control and must be missing from both results below, while 0 must be
        // in both although nothing here registers it.
        const int AtAltar = 1001,
            NeverOffered = 1002,
            NoBlessing = 0;
        BlessingOffers offers = _game.Blessings.Offers;
        BlessInstance sword = _game.Lay(0, "long-sword", Power);
        // The stone is won and removed just as the sword is, yet its id is missing from the
        // excluded ones below: a grant with this flag does not count as given.
        var stone = new BlessInstance(_game.Driver.Content.Get<Bless>("resonance-stone-power"), 1)
        {
            FromKarmaShopResonanceGrant = true,
        };
        _game.Lay(1, stone);
        // Both leave the board before the offers are asked, so an exclusion has to come from what
        // the run remembers and not from what the hero still owns.
        _game.Board.RemoveBlessingFromBoard(0, 0);
        _game.Board.RemoveBlessingFromBoard(1, 0);
        // A blessing that the player refuses, or that a curse eats, reaches no hero.
        var fork = new BlessInstance(_game.Driver.Content.Get<Bless>("fork"), 1);
        _game.Blessings.ConfirmBlessingPlacement(_game.Hero, fork, null, _game.Board.GetCurrentBoardState());
        offers.RegisterAltarPendingOffer(AtAltar);
        (int given, int refused) = (sword.BaseData.itemID, fork.BaseData.itemID);
        int[] all = [given, stone.BaseData.itemID, refused, AtAltar, NeverOffered, NoBlessing];
        Assert.Equal([given, refused, AtAltar, NoBlessing], all.Where(offers.IsBlessingExcludedForRun));
        // When nothing else is left, what was refused is offered again.
        Assert.Equal(
            [given, AtAltar, NoBlessing],
            all.Where(id => offers.IsBlessingBlockedForRandomOffer(id, allowDiscardedFallback: true))
        );
        Assert.Empty(_game.Owned.MyArtifacts);
        // An altar's id is held back only while its offer is pending, so taking it off the list
        // frees it at once.
        offers.UnregisterAltarPendingOffer(AtAltar);
        Assert.False(offers.IsBlessingExcludedForRun(AtAltar));
    }

    [Fact]
    public void Another_blessing_takes_the_place_of_one_that_is_given_up()
    {
        BlessInstance old = _game.Lay(0, "long-sword", Power),
            next = new(_game.Driver.Content.Get<Bless>("fork"), 1);
        BlessInstance?[,] board = _game.Board.GetCurrentBoardState();
        // The fork already stands in the sword's cell when the board is handed over; the call gets
        // the sword separately, as the blessing to give up.
        board[0, 0] = next;
        // A save in between would keep one of them too few, or both.
        var canSave = new List<bool>();
        // The swap changes the count twice, so the handler takes two readings within the call.
        // Append adds a third one after it has returned, when saving must be allowed again.
        _game.Owned.OnBlessingCountChanged += _ => canSave.Add(_game.Save.CanSave);
        _game.Blessings.ConfirmBlessingPlacement(_game.Hero, next, old, board);
        Assert.Equal([false, false, true], canSave.Append(_game.Save.CanSave));
        Assert.Equal([next], _game.Owned.MyArtifacts.Values);
        Assert.Equal((next.InstanceID, 1), (_game.Save.Runtime.bingo3x3[0], _game.Save.Runtime.blessings.Count));
    }

    [Fact]
    public void A_new_blessing_that_is_refused_changes_nothing()
    {
        BlessInstance old = _game.Lay(0, "long-sword", Power),
            refused = new(_game.Driver.Content.Get<Bless>("shield"), 1);
        // The shield was never owned and nothing is placed, so giving it up must leave the sword
        // alone.
        _game.Blessings.ConfirmBlessingPlacement(_game.Hero, null, refused, _game.Board.GetCurrentBoardState());
        Assert.Equal([old], _game.Owned.MyArtifacts.Values);
    }

    [Fact]
    public void A_hero_that_has_only_just_come_leaves_the_run_its_blessings()
    {
        BlessInstance sword = _game.Lay(0, "long-sword", Power);
        // The second warrior has been given no blessings. If KeepOf wrote its empty set over the
        // run's, Assert.Single would fail.
        _game.Save.Blessings.KeepOf(_game.Driver.Put<Player>("warrior", 1, 1));
        Assert.Equal(sword.InstanceID, Assert.Single(_game.Save.Player1.ownedBlessings).instanceId);
    }

    [Theory]
    [InlineData(StageType.Camp, BlessUnlockSource.BossKill, true)]
    [InlineData(StageType.Camp, BlessUnlockSource.Standard, false)]
    [InlineData(StageType.Prison, BlessUnlockSource.BossKill, false)]
    public void The_temple_of_the_camp_gives_one_even_if_a_curse_takes_it(
        StageType stage,
        BlessUnlockSource source,
        bool isUsed
    )
    {
        _game.Save.Progress.currentStage = stage;
        // The record is made anew for this case, so changing its source leaves the game's content
        // as it was.
        Bless record = BoardGame.Record(Power);
        record.unlockSource = source;
        // The board passed in does not hold the new blessing, as when a curse takes it. The
        // temple's gift is used up all the same, but only for a boss blessing in the camp.
        _game.Blessings.ConfirmBlessingPlacement(
            _game.Hero,
            new(record, 1) { FromBlessingAltarGrant = true },
            null,
            _game.Board.GetCurrentBoardState()
        );
        Assert.Equal(isUsed, _game.Save.Progress.campTempleBlessingConsumedThisCycle);
    }

    [Fact]
    public void Blessings_come_back_as_they_were()
    {
        var files = new ForgetfulFiles();
        string before;
        using (var game = new BoardGame(files: files))
        {
            Runs.Begin(game.Save);
            game.Save.Runtime.cursedSlots3x3[8] = true;
            game.Spawn();
            // Slots 0 to 2 fill one row with the same tag, so the grades that the row gives have
            // to come back too. Each blessing gets a state value of its own, such as 2.5 for slot
            // 2, and a mix-up would show.
            foreach (
                (int slot, string name, BlessTag tag) in (ReadOnlySpan<(int, string, BlessTag)>)
                    [
                        (0, "red-heart", Scale),
                        (1, "shield", Scale),
                        (2, "resonance-stone-scale", Scale),
                        (4, "double-axe", Time),
                    ]
            )
                game.Lay(slot, name, tag).customStateValue = slot + 0.5f;
            game.Hero.HealthSystem.SetCurrentHealth(33, 0);
            game.Save.SaveRuntimeCheckpointAtGateway(immediate: true);
            before = Describe(game);
            // Saving has to be finished before the block disposes the game, because the next game
            // reads the same files.
            game.Driver.FinishSaving();
        }
        // With files given, the constructor loads the save and spawns the hero without setting the
        // board size, so the game can be described right away.
        using var next = new BoardGame(files: files);
        Assert.Equal(before, Describe(next));
        Assert.True(next.Blessings.Offers.IsBlessingExcludedForRun((int)ItemIDType.DoubleAxe));
    }

    /// <summary>
    /// Puts one line for each owned blessing, then the slots, the curses and the hero's figures
    /// into a text. The blessings stand in the order of the dictionary, so a reload that changes
    /// their order fails as well.
    /// </summary>
    static string Describe(BoardGame game) =>
        string.Join(
            '\n',
            game.Owned.MyArtifacts.Values.Select(one =>
                    $"{one.InstanceID} {one.BaseData} {string.Join(',', one.ActiveTags)} "
                    + $"{one.GetGradeForTag(Scale)} {one.customStateValue} {one.MaxHpRecovery.maximumPercent}"
                )
                .Append(string.Join(' ', game.Save.Runtime.bingo3x3))
                .Append(string.Join(' ', game.Board.GetCursedSlots()))
                .Append(
                    string.Create(
                        CultureInfo.InvariantCulture,
                        $"{game.Hero.HealthSystem.CurrentHp} {game.Hero.MaxHp} "
                            + $"{game.Hero.AttributeSystem.GetCalculateStat(StatType.AttackSpeed)}"
                    )
                )
        );
}
