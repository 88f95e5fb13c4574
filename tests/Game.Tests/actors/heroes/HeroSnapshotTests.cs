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
        CharacterProgressSave archer = Assert.Single(_save.Server.characterProgress);
        Assert.Equal(
            (PlayerType.Archer, true, 0, "0,1,3"),
            (archer.type, archer.isUnlocked, archer.breakthroughLevel, string.Join(',', archer.unlockedSkinIndices))
        );
        Assert.Equal(
            (7, 0, 0, 3, 0),
            (
                _save.GetFragmentCount(PlayerType.Archer),
                _save.GetFragmentCount(PlayerType.Niv),
                _save.GetFragmentCount(PlayerType.Total),
                _save.Server.fragmentZin,
                _save.Server.skinTicket
            )
        );
        Assert.Equal(
            (true, false),
            (
                _save.GetCharacterProgress(PlayerType.Mage).isUnlocked,
                _save.GetCharacterProgress(PlayerType.Dwarf).isUnlocked
            )
        );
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
        HeroAnswers.Take(new() { ok = true, characterProgress = [] }, RewardSettlement.CaptureReadTicket());
        Assert.Equal((7, 3, 5), Archer());
    }

    [Fact]
    public void An_answer_to_an_older_question_changes_nothing()
    {
        _driver.SignIn("a");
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
        _save.SetLocalSelectedSkinIndex(PlayerType.Niv, -3);
        _save.SetLocalSelectedSkinIndex((PlayerType)20, 2);
        Assert.Equal(
            (0, 2, 0),
            (
                _save.GetLocalSelectedSkinIndex(PlayerType.Niv),
                _save.GetLocalSelectedSkinIndex(PlayerType.Warrior),
                _save.GetLocalSelectedSkinIndex(PlayerType.Mage)
            )
        );
    }

    (int Fragments, int Level, int SkinTickets) Archer() =>
        (
            _save.GetFragmentCount(PlayerType.Archer),
            _save.GetCharacterProgress(PlayerType.Archer).breakthroughLevel,
            _save.Server.skinTicket
        );

    static BackendCompatibilityDtos.CharacterProgressDto Told(PlayerType type, int level, params List<int> skins) =>
        new()
        {
            type = (int)type,
            isUnlocked = true,
            breakthroughLevel = level,
            unlockedSkinIndices = skins,
        };
}
