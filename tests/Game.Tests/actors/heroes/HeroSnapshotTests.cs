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
            [Told(2, -2, 3, 1, 3, -1), Told(13, 1), Told(99, 1)],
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

    /// <summary>Otherwise an answer without them would take them all.</summary>
    [Fact]
    public void What_was_not_told_stays()
    {
        _driver.SignIn("a");
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        _save.ApplyCharacterAuthoritySnapshot(new() { fragmentLuen = 7 }, [Told(2, 3)], save: false, skinTicket: 5);
        HeroAnswers.Take(new() { ok = true, characterProgress = [] }, asked);
        Assert.Equal(
            (7, 3, 5),
            (
                _save.GetFragmentCount(PlayerType.Archer),
                _save.GetCharacterProgress(PlayerType.Archer).breakthroughLevel,
                _save.Server.skinTicket
            )
        );

        // Two answers may arrive in another order than they were asked for.
        HeroAnswers.Take(
            new()
            {
                ok = true,
                characterProgress = [Told(2, 4)],
                fragments = new() { fragmentLuen = 1 },
                skinTicket = 2,
            },
            RewardSettlement.CaptureReadTicket()
        );
        HeroAnswers.Take(
            new()
            {
                ok = true,
                characterProgress = [Told(2, 3)],
                fragments = new() { fragmentLuen = 7 },
                skinTicket = 5,
            },
            asked
        );
        Assert.Equal(
            (1, 4, 2),
            (
                _save.GetFragmentCount(PlayerType.Archer),
                _save.GetCharacterProgress(PlayerType.Archer).breakthroughLevel,
                _save.Server.skinTicket
            )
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

    static BackendCompatibilityDtos.CharacterProgressDto Told(int type, int level, params List<int> skins) =>
        new()
        {
            type = type,
            isUnlocked = true,
            breakthroughLevel = level,
            unlockedSkinIndices = skins,
        };
}
