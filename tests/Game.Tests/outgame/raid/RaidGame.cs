using Engine;
using OutGame.Backend;

/// <summary>
/// A player at the wall of the border, on the real server, who goes out to fight. The server lives in a season.
/// </summary>
public sealed class RaidGame : IDisposable
{
    /// <summary>How many keys a newcomer has. Each fight costs one.</summary>
    public const int FirstKeys = 3;

    public ModeGame Game { get; } = new();

    public RaidGame()
    {
        Game.BeDeveloper();
        Driver.Ask(ct => Raid.GetActiveEventsAsync(forceRefresh: true, ct));
    }

    public GameDriver Driver => Game.Driver;
    public static BorderBlockadeService Raid => BorderBlockadeService.Instance;
    public static EnemyBoss? Boss => ModeGame.Run.CurrentRoom?.SpawnedEnemies.OfType<EnemyBoss>().FirstOrDefault();
    public static BorderBlockadeSeasonStatus Season => Raid.PeekCachedOverview(allowStale: true).seasons[0];

    public int Keys => Driver.Ask(ct => BackendClients.Wallet.GetKeysAsync(ct)).dimensionKey;
    public static int Coins => ItemManager.Instance.GetItemCount(ItemIDType.BorderBlockadeSeason1Coin);
    public int CoinsForVictory => Driver.Content.Get<RaidRules>(RaidRules.ResourceName).coinsForVictory;

    public void Dispose() => Game.Dispose();

    public static void Kill(EnemyBoss boss) => Hurt(boss, boss.HealthSystem.CurrentHp);

    public static void Hurt(EnemyBoss boss, int damage) => boss.HealthSystem.TakeDamage(Fighters.Hit(damage));

    /// <summary>Prices never change while a game runs, so this is the content of a later one.</summary>
    public static void AskForMoreKeysThanHeHas()
    {
        Content dear = SteadyContent.Read();
        dear.Get<Economy>(Economy.ResourceName)
            .modeEntries.Single(static entry => entry.mode == GameModeType.BorderBlockade)
            .keys = ItemManager.Instance.GetItemCount(ItemIDType.DimensionKey) + 1;
        Engine.Game.Current.Add(dear);
    }

    public BorderBlockadePopupController Open()
    {
        Popups.Open<BorderBlockadePopup>();
        Driver.Run(0.5f);
        return Popups.Get<BorderBlockadePopup>().controller;
    }

    /// <summary>Chooses a hero for a stand, as a player does.</summary>
    public void Choose(BorderBlockadePopupController wall, int place, PlayerType hero)
    {
        Driver.Click(wall.party.heroSlots[place].button);
        CharacterSelectPopupUI heroes = Popups.Get<CharacterSelectPopupUI>();
        Driver.StepUntil(() => heroes.IsOpen && !UIManager.Instance.IsTransitioning, 5);
        heroes.controller.Select(hero);
        Driver.Run(0.5f);
        Driver.Click(heroes.controller.confirmButton);
        Driver.StepUntil(() => !heroes.Object.IsActive, 5);
    }

    /// <summary>Goes from the second step of the wall to the board of blessings.</summary>
    public BlessingRaidPopupController Deploy(BorderBlockadePopupController wall)
    {
        if (!wall.mainPage.Object.IsOn)
            Driver.Click(wall.enter);
        Driver.Run(0.4f);
        Driver.Click(wall.loadout.deploy);
        Game.WaitForRun();
        Driver.StepUntil(() => Popups.Get<BlessingRaidPopup>().IsOpen, 10);
        Driver.Run(0.5f);
        return Popups.Get<BlessingRaidPopup>().Controller;
    }

    /// <summary>Walks over the bridge until the boss fights.</summary>
    public EnemyBoss Meet()
    {
        Driver.StepUntil(
            () =>
            {
                if (!ModeGame.Run.InGamePlayPauseCheck())
                    Driver.Press(Key.W);
                return Boss is not null;
            },
            60
        );
        Driver.StepUntil(() => Boss is { Time.IsRunning: true }, 20);
        return Boss;
    }

    /// <summary>Reads what the fight was worth, and goes home.</summary>
    public string Confirm()
    {
        ResultPanel panel = ModeGame.Covers.resultPanel;
        Button goOn = panel.borderBlockadeConfirmButton;
        string score = "";
        Driver.StepUntil(
            () =>
            {
                if (goOn is { Object.IsActive: true, isPressable: true })
                {
                    score =
                        panel.borderBlockadeFinalScoreText.Value
                        + (panel.borderBlockadeNewRecordGO.Object.IsOn ? " new" : "")
                        + (panel.raid.coins.Object.IsOn ? " " + panel.raid.coinsText.Value : "");
                    Driver.Click(goOn);
                }
                return Whereabouts.IsHome;
            },
            40
        );
        return score;
    }

    public EnemyBoss MeetWithTwoHeroes()
    {
        BorderBlockadePopupController wall = Open();
        Choose(wall, 0, PlayerType.Warrior);
        Choose(wall, 2, PlayerType.Mage);
        BlessingRaidPopupController board = Deploy(wall);
        LayThree(board);
        GoOn(board);
        return Meet();
    }

    /// <summary>Lays three blessings into the middle row.</summary>
    public void LayThree(BlessingRaidPopupController board)
    {
        for (int blessing = 0; blessing < 3; blessing++)
            Driver.Drag(board.bingoBoardView_4X4.slots[blessing], board.bingoBoardView_3X3.slots[blessing + 3]);
    }

    public void GoOn(BlessingRaidPopupController board)
    {
        Driver.Click(board.confirmButton);
        Driver.WaitForPlay();
    }
}
