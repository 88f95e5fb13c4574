using Engine;
using Xunit;

public sealed class WrongModeContentTests
{
    [Fact]
    public void Wrong_records_are_all_told_at_their_own_lines()
    {
        using var folder = new PlantedContent(typeof(StageManager).Assembly);
        Content content = folder
            .With(
                "astra/upgrades/costs.json",
                """
                { "costRules": [{ "maxTotalLevel": 50 },
                  { "minTotalLevel": 50 }],
                  "hpBonusPerLevel": 0 }
                """
            )
            .With(
                "campaign/catalog/catalog.json",
                """
                { "chapters": ["one", "two"],
                  "starRewardMilestones": [{ "rewardId": "a" }, { "rewardId": "a" }, {}] }
                """
            )
            .With("campaign/chapters/one.json", """{ "chapterId": "main_001" }""")
            .With("campaign/chapters/two.json", """{ "normalStageNodes": [{ "stageIndex": 3 }] }""")
            .With(
                "campaign/stages/short.json",
                """
                { "stages": [
                  { "stageType": "Prison" },
                  { "stageType": "Prison", "totalFloors": 0 }] }
                """
            )
            .With("modes/challenges/old.json", """{ "chapterId": "classic_001" }""")
            .With(
                "modes/levels/double.json",
                """
                { "mode": "Classic",
                  "rows": [{ "level": 2 }, { "level": 2 }] }
                """
            )
            .With(
                "modes/raids/first.json",
                """
                { "battleDurationSeconds": 0,
                  "difficulties": [{ "difficulty": "Easy" }, { "difficulty": "Easy" }] }
                """
            )
            .With(
                "modes/wave-sets/empty.json",
                """
                { "firstFloor": { "majorWaves": [] },
                  "secondFloor": { "majorWaves": [{}] } }
                """
            )
            .With("modes/waves/none.json", """{ "chapterId": "none" }""")
            .Read(new TemplateFormat());
        Assert.Equal(
            [
                "astra/upgrades/costs.json:1: the rule from level 50 must begin after the one before it has ended",
                "astra/upgrades/costs.json:3: hpBonusPerLevel: expected hpBonusPerLevel >= 1, found 0",
                "campaign/catalog/catalog.json:1: two chapters are called main_001",
                "campaign/catalog/catalog.json:2: two rewards are called \"a\"",
                "campaign/catalog/catalog.json:2: the reward \"\" needs a name, stars and an amount",
                "campaign/chapters/two.json:1: there is no Normal stage 3",
                "campaign/stages/short.json:3: totalFloors: expected totalFloors >= 1, found 0",
                "modes/challenges/old.json:1: classic_001: 기존 챕터 1 ID는 추가 챕터 에셋에 사용할 수 없습니다.",
                "modes/levels/double.json:2: level 2 must be 1 or more and stand here once",
                "modes/raids/first.json:1: battleDurationSeconds: expected battleDurationSeconds > 0, found 0",
                "modes/raids/first.json:2: Easy stands here twice",
                "modes/wave-sets/empty.json:2: major wave 1 needs minor waves that last, and monsters in every spawn",
                "modes/waves/none.json:1: 챕터 ID, 번호, 해금 조건과 도전 단계가 필요합니다.",
            ],
            content.Mistakes.Select(mistake => mistake.ToString())
        );
    }
}
