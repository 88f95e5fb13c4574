/*
 * Plants a whole folder of faulty JSON records, reads it once and compares every reported mistake
 * with the expected list. The table _wrong holds for each file its path, its text and its
 * mistakes, and the test joins path and mistake into the form the reader prints. The files are
 * read together because some mistakes only arise between them, such as two chapters with one name.
 * A file with an empty list of mistakes is there for such a pair, or must itself stay without a
 * report.
 */
using Engine;
using Xunit;

/// <summary>
/// To cover a new check, add a file to the table or a fault to one of its texts. Each text keeps
/// the rest of its record valid, since any further report would also have to be listed.
/// </summary>
public sealed class WrongModeContentTests
{
    /// <summary>
    /// The order counts: the files stand sorted by path, as the reader reports them, with "three"
    /// before "two". The number before each mistake is the line within the text, counted from 1 at
    /// its first line, so a line put into a text shifts the numbers after it. In economy.json
    /// fragmentsForBox stands on the fourth line, which gives "economy/economy.json:4:
    /// fragmentsForBox: expected fragmentsForBox &gt; 0, found 0". Mistakes of one line need not
    /// follow their place in it: the stake is told before "rotKey", which stands to its left.
    /// </summary>
    static readonly (string File, string Text, string[] Mistakes)[] _wrong =
    [
        (
            "ads/manifest.json",
            """
            { "placements": [
              { "placement": "OptionBanner" }, { "placement": "GameoverInterstitial" }, { "placement": "ShopMcReroll" },
              { "placement": "ShopKarmaReroll" }, { "placement": "SatietyCharge" }, { "placement": "DailySupplyBox" },
              { "placement": "EventModeEntry" }] }
            """,
            ["1: Revive has no line"]
        ),
        (
            "astra/upgrades/costs.json",
            """
            { "costRules": [{ "maxTotalLevel": 50 },
              { "minTotalLevel": 50 }],
              "hpBonusPerLevel": 0 }
            """,
            [
                "1: the rule from level 50 must begin after the one before it has ended",
                "3: hpBonusPerLevel: expected hpBonusPerLevel >= 1, found 0",
            ]
        ),
        (
            "campaign/catalog/catalog.json",
            """
            { "chapters": ["one", "two", "three"],
              "starRewardMilestones": [{ "rewardId": "a" }, { "rewardId": "a" }, {}] }
            """,
            [
                "1: two chapters are called main_001",
                "1: main_003 would pay like earlier stages: "
                    + "its normalStarSeedRewardStartOrderOverride must be 31 or more",
                "2: two rewards are called \"a\"",
                "2: the reward \"\" needs a name, stars and an amount",
            ]
        ),
        ("campaign/chapters/one.json", """{ "chapterId": "main_001" }""", []),
        (
            "campaign/chapters/three.json",
            """
            { "chapterId": "main_003", "normalStageBlocks": ["short"],
              "normalStarSeedRewardStartOrderOverride": 30,
              "defaultObjectives": [{}, {}] }
            """,
            ["3: the map shows three stars for each stage, so there must be three goals"]
        ),
        (
            "campaign/chapters/two.json",
            """
            { "normalStageNodes": [{ "stageIndex": 3 }], "normalStarSeedRewardStartOrderOverride": 31 }
            """,
            ["1: there is no Normal stage 3"]
        ),
        (
            "campaign/stages/short.json",
            """
            { "stages": [
              { "stageType": "Prison" },
              { "stageType": "Prison", "totalFloors": 0 }] }
            """,
            ["3: totalFloors: expected totalFloors >= 1, found 0"]
        ),
        (
            "economy/economy.json",
            """
            { "heroes": { "breakthroughs": [1, 1, 1, 1, 1], "breakthroughsOfManyStars": [1, 1, 1, 1, 1] },
              "dailyKeys": { "rootKey": 3, "RootKey": 3 },
              "modeEntries": [{ "mode": "Stardust", "key": "rotKey" }], "stamina": { "stakes": [{ "times": 2 }] },
              "fragmentsForBox": 0 }
            """,
            [
                "2: there is no key \"RootKey\"",
                "3: the first stake is a single one for everybody, and each other is higher",
                "3: there is no key \"rotKey\"",
                "4: fragmentsForBox: expected fragmentsForBox > 0, found 0",
            ]
        ),
        (
            "modes/challenges/border.json",
            """
            { "segments": [{ "segmentId": "a", "stageType": "Prison" }], "unlockCondition": {"campaignChapterId": "a" },
              "chapterId": "classic_002" }
            """,
            []
        ),
        (
            "modes/challenges/copy.json",
            """
            { "segments": [{ "segmentId": "a", "stageType": "Prison" }], "unlockCondition": {"campaignChapterId": "a" },
              "chapterId": "classic_002",
              "maxChallengeLevel": 16 }
            """,
            [
                "2: another file has chapter 2",
                "3: maxChallengeLevel: expected maxChallengeLevel <= ChallengeRules.Levels, found 16",
            ]
        ),
        (
            "modes/challenges/old.json",
            """{ "chapterId": "classic_001" }""",
            [
                "1: \"classic_001\" must end with _ and the number of the chapter, from 2",
                "1: classic_001 is the name of the first chapter.",
            ]
        ),
        (
            "modes/levels/double.json",
            """
            { "mode": "Classic",
              "rows": [{ "level": 2 }, { "level": 2 }] }
            """,
            ["2: level 2 must be 1 or more and stand here once"]
        ),
        (
            "modes/raids/first.json",
            """
            { "battleDurationSeconds": 0,
              "difficulties": [{ "difficulty": "Easy" }, { "difficulty": "Easy" }] }
            """,
            [
                "1: battleDurationSeconds: expected battleDurationSeconds > 0, found 0",
                "1: the bridge to the boss needs planks that can fall",
                "2: Easy stands here twice",
            ]
        ),
        (
            "modes/wave-sets/empty.json",
            """
            { "firstFloor": { "majorWaves": [] },
              "secondFloor": { "majorWaves": [{}] } }
            """,
            ["2: major wave 1 needs minor waves that last, and monsters in every spawn"]
        ),
        (
            "modes/waves/none.json",
            """{ "chapterId": "none" }""",
            ["1: the chapter needs an id, a number, an unlock condition and stages"]
        ),
        (
            "modes/waves/twice.json",
            """
            {
              "chapterId": "none" }
            """,
            [
                "1: the chapter needs an id, a number, an unlock condition and stages",
                "2: another file has the chapter none",
            ]
        ),
        (
            "pass/summer.json",
            """
            { "summer": { "mode": "xp", "seasonDays": 28,
              "left": { "item": "StarGem" }, "right": { "item": "StarGem" } },
              "late": { "mode": "stage_clear", "start": 5,
              "left": { "item": "StarGem" }, "right": { "item": "StarGem" } },
              "stage_clear_points": { "mode": "xp",
              "left": { "item": "StarGem" }, "right": { "item": "StarGem" } } }
            """,
            [
                "1: summer has seasons, so its name must end in 01. The next ones are 02, 03 and so on",
                "3: late counts stages, so each stage is a level: it has neither 'needed' nor 'start'",
                "5: stage_clear_points is called after stages, so the game counts stages for it, whatever its mode is",
            ]
        ),
    ];

    /// <summary>
    /// Some reports depend on several files. The catalog names one, two and three; two.json gives
    /// no chapterId and still counts as main_001, so it clashes with one.json, and the catalog is
    /// blamed for it. In border.json and copy.json the same classic_002 is used, and only the later
    /// file is blamed. Many values sit just past a limit: 0 where 1 is the least, or a rule that
    /// begins at 50 where the one before it ends at 50.
    /// </summary>
    [Fact]
    public void Wrong_records_are_all_told_at_their_own_lines()
    {
        using var folder = new PlantedContent(typeof(StageManager).Assembly);
        // All files must be in the folder before the single Read below, or the checks across files
        // would find no partner to compare with.
        foreach ((string file, string text, _) in _wrong)
            folder.With(file, text);
        // SelectMany gives one line for each expected mistake and none for a file with an empty
        // list. As the two whole sequences are compared, a missing report, an additional one, a
        // wrong line number or a changed order each fail the test.
        Assert.Equal(
            _wrong.SelectMany(static wrong => wrong.Mistakes, static (wrong, mistake) => $"{wrong.File}:{mistake}"),
            folder.Read(new TemplateFormat()).Mistakes.Select(static mistake => mistake.ToString())
        );
    }
}
