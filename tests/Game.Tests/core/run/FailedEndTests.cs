using System.Numerics;
using Xunit;

/// <summary>Whatever breaks while a run ends, the hero comes home, and play goes on there.</summary>
public sealed class FailedEndTests : IDisposable
{
    readonly ModeGame _game = new();

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(GameModeType.Normal, true)]
    [InlineData(GameModeType.Normal, false)]
    [InlineData(GameModeType.GoldenGhoul, true)]
    [InlineData(GameModeType.GoldenGhoul, false)]
    [InlineData(GameModeType.BorderBlockade, false)]
    public void A_settlement_that_fails_leads_home(GameModeType mode, bool isWon)
    {
        if (mode == GameModeType.Normal)
        {
            ModeGame.Run.OnStageClear();
            _game.WaitForRun();
        }
        else
            _game.Enter(mode);
        ModeGame.Save.Runtime.karmaLevelPoints = 4;
        ModeGame.Save.Local.lastRun = new() { fellOn = 3, wins = 2 };
        Drop(new Cursed());
        if (isWon)
            ModeGame.Run.GameClear();
        else
            ModeGame.Run.RunEnd.Lose();
        _game.Driver.StepUntil(static () => Whereabouts.IsHome, 20);
        Assert.False(BorderBlockadePartyRuntime.IsActive);
        // After a run he spends it at Hazel's.
        Assert.Equal(mode == GameModeType.Normal ? 4 : 0, KarmaManager.Instance.CurrentKarmaPoints);
        // Nobody can say how the run has ended, so nobody talks of it, nor of the one before.
        LastRunSave known = ModeGame.Save.Local.lastRun;
        Assert.Equal(mode == GameModeType.Normal ? (0, 0) : (3, 2), (known.fellOn, known.wins));
        Assert.Contains(_game.Driver.Log.Errors, static error => error.Contains("cursed", StringComparison.Ordinal));
        _game.Driver.Log.Errors.Clear();
    }

    /// <summary>What still flies to the hero is picked up when the run is settled.</summary>
    static void Drop(Item item)
    {
        Player hero = ModeGame.Run.ActivePlayer;
        ItemEntity.Drop(item, ModeGame.Run.CurrentRoom, hero.ThisGrid.vector3Pos + new Vector3(2, 0, 0), "");
    }

    sealed class Cursed : Item
    {
        [System.Diagnostics.CodeAnalysis.SetsRequiredMembers]
        public Cursed()
        {
            Item shell = DataManager.Instance.ItemDB.GetItemByID((int)ItemIDType.EventCoin);
            (itemID, localizedName, itemIcon) = (shell.itemID, shell.localizedName, shell.itemIcon);
            autoMagnetOnDrop = true;
        }

        protected override void Take(Pickup found) => throw new InvalidOperationException("It is cursed.");
    }
}
