using Engine;

/// <summary>
/// Sends the hero into a stage, as the gate of the camp would. The keys choose another one: the arrows up and down its
/// chapter and whether it is hard, left and right its place there. N opens the way to the next floor, G to a secret
/// room of each kind in turn. H brings the next hero, K lets all foes fall, J the hero, and F too, as if it were for
/// the first time. C fills the karma gauge, and V brings karma levels for Hazel's shop. T shows a guide of each kind in
/// turn. B makes the hero faster for ten minutes, as often as a day allows.
/// </summary>
public sealed class StageTryout : Tryout
{
    public required Text stageName;

    /// <summary>The first stage, with the two fields below.</summary>
    public string chapter = "main_001";
    public CampaignDifficulty difficulty;
    public int stageIndex;

    const int OnePress = 6;

    readonly List<(CampaignChapterDefinition Chapter, CampaignDifficulty Difficulty)> _rows = [];
    int _row,
        _secrets,
        _guides;

    protected override void Created()
    {
        foreach (CampaignChapterDefinition one in StageManager.Instance.CampaignCatalog.chapters)
        foreach (CampaignDifficulty hard in Enum.GetValues<CampaignDifficulty>())
            if (one.HasStageContent(hard, 0))
                _rows.Add((one, hard));
        _row = _rows.FindIndex(row => row.Chapter.chapterId == chapter && row.Difficulty == difficulty);
        On("next stage", Key.Right, () => Choose(rows: 0, stages: 1));
        On("previous stage", Key.Left, () => Choose(rows: 0, stages: -1));
        On("next chapter", Key.Up, () => Choose(rows: 1, stages: 0));
        On("previous chapter", Key.Down, () => Choose(rows: -1, stages: 0));
        On("next floor", Key.N, () => GameManager.Instance.MoveToNextFloor());
        On("secret room", Key.G, EnterNextKind);
        On("next hero", Key.H, ChangeHero);
        On("boost", Key.B, () =>
            ActionSpeedBoostManager.TryActivateBoost(
                ActionSpeedBoostManager.CanPurchaseAdBoost()
                    ? ActionSpeedBoostManager.BoostUseType.Ad
                    : ActionSpeedBoostManager.BoostUseType.Gem
            )
        );
        On("fell foes", Key.K, () => GameManager.Instance.CurrentRoom?.KillAllEnemies());
        On("fill karma gauge", Key.C, () =>
        {
            KarmaManager karma = KarmaManager.Instance;
            karma.AddKarmaProgress(karma.Gauge.NeededAt(karma.Gauge.Level), save: true, emitEvent: true);
        });
        On("karma levels", Key.V, static () =>
            KarmaManager.Instance.AddKarmaShopPointsDirect(OnePress, save: true, emitEvent: true)
        );
        On("guide", Key.T, ShowGuide);
        On("fell hero", Key.J, Fell);
        On("fell hero for the first time", Key.F, () =>
        {
            ServerAuthorityData account = SaveLoadDataManager.Instance.Server;
            account.deathTutorialStarted = true;
            account.deathTutorialDone = false;
            Fell();
        });
    }

    protected override void Enabled() => EventManager.Instance.OnRoomEnter += NameStage;

    protected override void Started() => Begin();

    protected override void Disabled() => EventManager.Instance.OnRoomEnter -= NameStage;

    /// <summary>
    /// Names the stage also if the developer panel or the gate has led there. The camp names its next stage itself.
    /// </summary>
    void NameStage(Room room) =>
        stageName.Value =
            GameManager.Instance.CurrentState == GameManager.GameState.InRun
            && CampaignProgressService.TryGetActiveRoute(out CampaignStageRoute? route)
                ? Write(route)
                : "";

    static string Write(CampaignStageRoute route) => $"{route.chapterId} {route.difficulty} {route.stageIndex + 1}";

    void EnterNextKind()
    {
        RoomType[] kinds = [.. Enum.GetValues<RoomType>().Where(Room.IsKindBesideFloors)];
        GameManager.Instance.SecretRooms.Enter(kinds[_secrets++ % kinds.Length]);
    }

    /// <summary>The game itself has no stage guides, so this makes one.</summary>
    void ShowGuide()
    {
        StageGuideDisplayKind[] kinds = Enum.GetValues<StageGuideDisplayKind>();
        StageGuideDisplayKind kind = kinds[_guides++ % kinds.Length];
        StageGuideStartResult? result = TutorialManager.Instance.TryStartStageGuide(
            new()
            {
                id = $"tryout-{kind}",
                messageKey = "tryout.guide",
                displayKind = kind,
                showOnce = false,
            }
        );
        Log.Info($"[guide] {kind}: {result}");
    }

    static void Fell() => GameManager.Instance.ActivePlayer?.ForceKill();

    static void ChangeHero()
    {
        GameManager game = GameManager.Instance;
        if (game.onTransition)
            return;
        var heroes = DataManager.Instance.PlayerDB.players;
        int next = heroes.TakeWhile(hero => hero.playerType != game.currentPlayerType).Count() + 1;
        game.TryChangePlayer(heroes[next % heroes.Count].playerType, -1);
    }

    void Choose(int rows, int stages)
    {
        // The next floor would be gone when the hero arrives there.
        if (GameManager.Instance.onTransition)
            return;
        _row = (_row + rows + _rows.Count) % _rows.Count;
        stageIndex = rows != 0 ? 0 : stageIndex + stages;
        int count = _rows[_row].Chapter.GetStageCount(_rows[_row].Difficulty);
        stageIndex = (stageIndex + count) % count;
        Begin();
    }

    void Begin()
    {
        var route = new CampaignStageRoute
        {
            chapterId = _rows[_row].Chapter.chapterId,
            difficulty = _rows[_row].Difficulty,
            stageIndex = stageIndex,
        };
        stageName.Value = Write(route);
        StageEntry.Begin(route);
    }
}
