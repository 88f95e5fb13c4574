/*
 * Feeds hero data to the save in two ways and reads back what it keeps.
 * ApplyCharacterAuthoritySnapshot is called directly to see how impossible values are treated;
 * HeroAnswers.Take receives whole answers, each with the read ticket captured when its question
 * was asked. Skins chosen locally are tested apart from both. Each test has a driver and a save of
 * its own, because xUnit makes a new instance of the class for it.
 */
using OutGame.Backend;
using Xunit;

/// <summary>What the server tells of the heroes, as the save keeps it.</summary>
public sealed class HeroSnapshotTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly SaveLoadDataManager _save;

    public HeroSnapshotTests() => _save = _driver.Find<SaveLoadDataManager>();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void What_can_not_be_is_left_out_or_put_right()
    {
        _save.ApplyCharacterAuthoritySnapshot(
            new()
            {
                fragmentLuen = 7,
                fragmentNiv = -5,
                fragmentZin = 3,
            },
            [Told(PlayerType.Archer, -2, 3, 1, 3, -1), Told(PlayerType.Total, 1), Told((PlayerType)99, 1)],
            save: false,
            skinTicket: -4
        );
        // Three heroes were told, but Total and 99 are no heroes and leave no record. The archer's
        // level -2 has become 0.
        CharacterProgressSave archer = Assert.Single(_save.Server.characterProgress);
        Assert.Equal((PlayerType.Archer, 0), (archer.type, archer.breakthroughLevel));
        Assert.True(archer.isUnlocked);
        Assert.Equal([0, 1, 3], archer.unlockedSkinIndices);

        // The archer's fragments are the ones sent as fragmentLuen. A negative count, like that of
        // Niv, is kept as 0, and so are negative tickets.
        Assert.Equal(7, _save.GetFragmentCount(PlayerType.Archer));
        Assert.Equal(0, _save.GetFragmentCount(PlayerType.Niv));
        Assert.Equal(0, _save.GetFragmentCount(PlayerType.Total));
        Assert.Equal(3, _save.Server.fragmentZin);
        Assert.Equal(0, _save.Server.skinTicket);

        // Nothing was told of them: everybody begins with the mage, and the dwarf must be won.
        Assert.True(_save.GetCharacterProgress(PlayerType.Mage).isUnlocked);
        Assert.False(_save.GetCharacterProgress(PlayerType.Dwarf).isUnlocked);
    }

    /// <summary>An answer without heroes, fragments and tickets must not take them away.</summary>
    [Fact]
    public void What_was_not_told_stays()
    {
        _driver.SignIn("a");
        _save.ApplyCharacterAuthoritySnapshot(
            new() { fragmentLuen = 7 },
            [Told(PlayerType.Archer, 3)],
            save: false,
            skinTicket: 5
        );
        // The ticket is fresh, so the answer is not turned away for its age. Its empty list and
        // unset fields alone must leave 7, 3 and 5 as they were.
        HeroAnswers.Take(new() { ok = true, characterProgress = [] }, RewardSettlement.CaptureReadTicket());
        Assert.Equal((7, 3, 5), Archer());
    }

    [Fact]
    public void An_answer_to_an_older_question_changes_nothing()
    {
        _driver.SignIn("a");
        // This ticket is captured first but used last, as when two answers overtake each other.
        // The newer question's 1, 4, 2 are taken, and the late 7, 3, 5 must not replace them.
        RewardSettlement.ReadTicket older = RewardSettlement.CaptureReadTicket();
        Take(fragments: 1, level: 4, tickets: 2, RewardSettlement.CaptureReadTicket());
        Take(fragments: 7, level: 3, tickets: 5, older);
        Assert.Equal((1, 4, 2), Archer());

        static void Take(int fragments, int level, int tickets, RewardSettlement.ReadTicket asked) =>
            HeroAnswers.Take(
                new()
                {
                    ok = true,
                    characterProgress = [Told(PlayerType.Archer, level)],
                    fragments = new() { fragmentLuen = fragments },
                    skinTicket = tickets,
                },
                asked
            );
    }

    [Fact]
    public void Each_hero_wears_what_was_chosen_for_him()
    {
        const PlayerType Unknown = (PlayerType)20;
        _save.SetLocalSelectedSkinIndex(PlayerType.Niv, -3);
        // A hero that this game doesn't know is the warrior.
        _save.SetLocalSelectedSkinIndex(Unknown, 2);
        Assert.Equal(0, _save.GetLocalSelectedSkinIndex(PlayerType.Niv));
        Assert.Equal(2, _save.GetLocalSelectedSkinIndex(PlayerType.Warrior));
        // The choice for the unknown hero went to the warrior alone; the mage still has the
        // default.
        Assert.Equal(0, _save.GetLocalSelectedSkinIndex(PlayerType.Mage));
    }

    (int Fragments, int Level, int SkinTickets) Archer() =>
        (
            _save.GetFragmentCount(PlayerType.Archer),
            _save.GetCharacterProgress(PlayerType.Archer).breakthroughLevel,
            _save.Server.skinTicket
        );

    /// <summary>
    /// The type travels as a plain number, which lets a test send one that the enum does not have,
    /// such as 99. Without skins the list is empty.
    /// </summary>
    static BackendCompatibilityDtos.CharacterProgressDto Told(PlayerType type, int level, params List<int> skins) =>
        new()
        {
            type = (int)type,
            isUnlocked = true,
            breakthroughLevel = level,
            unlockedSkinIndices = skins,
        };
}
