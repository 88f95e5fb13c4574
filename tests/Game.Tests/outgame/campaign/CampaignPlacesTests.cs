/*
 * Checks that the places used by the default campaign catalogue can really be played. The test
 * gathers the distinct stage types from the normal and hard blocks of the chapters and passes each
 * to Missing, which looks through the texts, looks, themes, map, foes, bosses and music for gaps.
 * The gaps are joined into one failure message, so a single run reports them together instead of
 * stopping at the first.
 */
using Audio.BGM;
using Engine;
using Xunit;

public sealed class CampaignPlacesTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("1.Game");

    public void Dispose() => _driver.Dispose();

    /// <summary>The build asks only for the names of a place.</summary>
    [Fact]
    public void Each_place_of_the_campaign_has_all_that_a_stage_there_needs()
    {
        IEnumerable<StageType> places = CampaignCatalogData
            .LoadDefault()
            .chapters.SelectMany(static chapter => chapter.normalStageBlocks.Concat(chapter.hardStageBlocks))
            .SelectMany(static block => block.stages)
            .Select(static stage => stage.stageType)
            .Distinct();
        string missing = string.Join(
            '\n',
            places.SelectMany(place => Missing(place).Select(what => $"{place} lacks {what}"))
        );
        Assert.True(missing.Length == 0, missing);
    }

    IEnumerable<string> Missing(StageType place)
    {
        StageNames names = StageNames.Of(place);
        foreach (string? key in new[] { names.Key, names.Task })
            if (Game.Of<Texts>().Find(key ?? "") is null)
                yield return $"the text \"{key}\"";
        DataManager data = DataManager.Instance;
        // A place without a flag is reported up to three times, since a flag of 0 matches no bit
        // of a foe or a boss in the checks below either.
        StageTypeWithFlag flag = StageTypeConverter.StageTypeToFlag(place);
        if (flag == 0)
            yield return "its flag in StageTypeConverter";
        PlaceLook? look = PlaceLook.Find(place);
        // The pattern fails for a null look as well as for a look without one of its two pictures.
        if (look is not { onMap: not null, bossOnMap: not null })
            yield return "its look with both pictures of the map in content/places";
        // This compares with the look found above. If both are null nothing is said here, because
        // the check before has already reported it.
        if (data.TileThemeDB.GetPlace(place, RoomType.CombatNoSecret) != look)
            yield return "its theme in content/stages/themes";
        if (!TransitionCanvasManager.Instance.worldMapUI.stages.Contains(place))
            yield return "its place on the road of world-map.xml";
        if (!data.EnemyDB.enemies.Any(foe => (foe.spawnableChapters & flag) != 0))
            yield return "foes that live there";
        if (!data.EnemyDB.bosses.Any(boss => (boss.spawnableChapters & flag) != 0))
            yield return "a boss who lives there";
        BgmCatalogAsset music = _driver.Content.Get<BgmCatalogAsset>("catalog");
        if (music.GetEntry(BgmState.StageCombat, new(RoomType.Combat, place)) == BgmEntry.Empty)
            yield return "its music in BgmCatalogAsset";
    }
}
