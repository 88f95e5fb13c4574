/*
 * Offers a button for each place the tester can jump to and hands the jump to GameManager. Write
 * goes through the sections on each pass, and nearly all jumps run through Go, which closes the
 * panel before it calls the given action. The boot stage section is different: it only stores a
 * choice in CheatSettings and leaves the panel open. The page's only state of its own is the
 * section for special modes.
 */
using Engine;

/// <summary>Leads anywhere in the game: the next boss, any stage, any special map.</summary>
public sealed class StageMovePage : CheatPage
{
    const string Chapter = CampaignProgressService.Chapter2Id;
    const int MostRegions = 5,
        StagesInARow = 3;

    /// <summary>
    /// None stands for no override in the boot section, so it isn't offered as a stage; the clear
    /// button leads back to it.
    /// </summary>
    static readonly IReadOnlyList<StageType> _allStages =
    [
        .. Enum.GetValues<StageType>().Where(stage => stage != StageType.None),
    ];

    /// <summary>
    /// Kept for the life of the page, because it remembers the chosen level and stake between
    /// passes.
    /// </summary>
    readonly ModeEntrySection _modes = new();

    public override CheatCategory Category => CheatCategory.StageMove;

    public override void Write(CheatPanel panel)
    {
        GameManager game = GameManager.Instance;
        StageManager stages = StageManager.Instance;
        CampaignSection.Write(panel);
        panel.Title("cheat.moon");
        panel.Note("cheat.moon.about");
        Go(panel, panel.Button("cheat.moon.go"), () =>
        {
            // A second one would find the game paused by the first, and leave it so.
            if (Game.Scenes.Find<RhythmTryout>() is null)
                Game.Of<Content>().Get<Template>("song-tryout").Copy().Need<RhythmTryout>().IsOverGame = true;
        });

        panel.Note("cheat.boss.about");
        Go(panel, panel.Button("cheat.boss"), game.CheatJumpToBossFloor);
        Go(panel, panel.Button("cheat.clear"), game.CheatClearCurrentStage);
        // The checkpoints are drawn only during a run in classic mode, as they are floors of that
        // run.
        if (stages.IsClassicModeActive && game.CurrentState == GameManager.GameState.InRun)
            WriteCheckpoints(panel, game);
        panel.Title("cheat.special_moves");
        Go(panel, panel.Button("cheat.karma_shop"), game.TransitionToKarmaShop);
        _modes.Write(panel);
        WriteSpecialMaps(panel, game, stages);
        WriteBootStage(panel);
        WriteStages(panel, game);
        WriteRegions(panel, game, stages);
    }

    static void WriteCheckpoints(CheatPanel panel, GameManager game)
    {
        // The last floor of the last segment. With 3 segments of 10 floors this is 30, and the
        // loop below draws buttons for floors 10, 20 and 30.
        int floors = ClassicSegments.Count * StageManager.ClassicSegmentFloorCount;
        panel.Title("cheat.classic");
        panel.Note("cheat.classic.about", floors);
        panel.Across(2);
        for (
            int floor = StageManager.ClassicSegmentFloorCount;
            floor <= floors;
            floor += StageManager.ClassicSegmentFloorCount
        )
        {
            // A lambda captures the variable, not its value, and a for loop has one variable for
            // all its rounds. The copy gives each button's action its own floor, however late it
            // runs. The foreach loops elsewhere need none, since their variable is new in each
            // round.
            int goal = floor;
            Go(panel, panel.Button("cheat.classic.boss", floor), () => game.CheatJumpToClassicCheckpointFloor(goal));
        }
    }

    static void WriteSpecialMaps(CheatPanel panel, GameManager game, StageManager stages)
    {
        panel.Title("cheat.maps");
        panel.Note("cheat.maps.about");
        IReadOnlyList<SpecialMapRegistry.Entry> maps = stages.specialMapRegistry.Entries;
        if (maps.Count == 0)
            panel.Note("cheat.maps.none");
        panel.Across(2);
        foreach (SpecialMapRegistry.Entry map in maps)
        {
            // Two maps have a text of their own; the others share one. The key is passed to the
            // text in all cases.
            string text = map.key switch
            {
                StageType.Sokoban => "cheat.map.boxes",
                StageType.IcePuzzle => "cheat.map.ice",
                _ => "cheat.map",
            };
            Go(panel, panel.TallButton(text, map.key), () => game.CheatJumpToSpecialMap(map.key));
        }
    }

    static void WriteBootStage(CheatPanel panel)
    {
        // Read once before the buttons, so the line and the marked stage show a new choice or a
        // clearing only on the next pass.
        StageType chosen = CheatSettings.BootStageOverride;
        panel.Title("cheat.boot");
        panel.Note("cheat.boot.about");
        if (panel.Button("cheat.boot.clear"))
            CheatSettings.ClearBootStageOverride();
        if (chosen == StageType.None)
            panel.Line("cheat.boot.none");
        else
            panel.Line("cheat.boot.chosen", chosen);
        panel.Across(2);
        // Stages that a run can't begin with are still listed, but locked, so the list stays
        // complete.
        foreach (StageType stage in _allStages)
            if (!JumpedRun.CanBegin(stage))
                panel.Locked("cheat.name", "cheat.later", stage);
            else if (panel.Choice("cheat.name", stage == chosen, more: null, stage))
                CheatSettings.SetBootStageOverride(stage);
    }

    static void WriteStages(CheatPanel panel, GameManager game)
    {
        panel.Title("cheat.stages");
        panel.Note("cheat.stages.about");
        panel.Across(StagesInARow);
        foreach (StageType stage in StageJumps.Stages)
            Go(panel, panel.Button("cheat.first_floor", stage), () => game.CheatJumpToStageFirstFloor(stage));
    }

    static void WriteRegions(CheatPanel panel, GameManager game, StageManager stages)
    {
        panel.Title("cheat.regions");
        panel.Note("cheat.regions.about");
        if (stages.CampaignCatalog.GetChapter(Chapter) is not { } chapter)
        {
            panel.Note("cheat.regions.none");
            return;
        }
        // The regions have long names, so only two stand in a row.
        panel.Across(2);
        // The blocks are joined into one sequence before counting, so the index runs on across
        // them: after a block of 3 stages, the next block starts at index 3. At most the first
        // five are offered, with indices 0 to 4.
        IEnumerable<StageSetting> regions = chapter.normalStageBlocks.SelectMany(static block => block.stages);
        foreach ((int index, StageSetting region) in regions.Take(MostRegions).Index())
        {
            // The route names its target by chapter and by that running index; the stage type
            // serves only as the button's text.
            var route = new CampaignStageRoute { chapterId = Chapter, stageIndex = index };
            Go(panel, panel.Button("cheat.first_floor", region.stageType), () =>
                game.CheatJumpToCampaignStageFirstFloor(route)
            );
        }
    }

    /// <summary>Closes the panel first, since play is paused behind it.</summary>
    static void Go(CheatPanel panel, bool isPressed, Action there)
    {
        // Called for every button on every pass, so an unpressed one must leave the panel open and
        // do nothing.
        if (!isPressed)
            return;
        panel.Close();
        there();
    }
}
