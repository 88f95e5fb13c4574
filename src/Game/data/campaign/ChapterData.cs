/// <summary>
/// Stages that are played one after another, and what makes them a round of their own: a stage without pools takes
/// these.
/// </summary>
[Folder("campaign/stages")]
public sealed class ChapterData : ContentRecord, ICompleted
{
    // Nothing reads these two: the campaign names its chapters, and finds these stages by the record's name.
    public string chapterName = "";
    public int chapterID;

    /// <summary>Says on the map in a few words what is different here. Empty for stages without a theme.</summary>
    public string displayNameLocalizationKey = "";

    /// <summary>
    /// What the altars offer first, to every hero. A blessing that stands here twice comes twice as often.
    /// </summary>
    public List<Bless> blessingPool = [];
    public List<KarmaCardEffect> karmaPositivePool = [];
    public List<KarmaCardEffect> karmaNegativePool = [];
    public List<StageSetting> stages = [];

    public StageSetting? GetStageSetting(int stageIndex) =>
        stageIndex >= 0 && stageIndex < stages.Count ? stages[stageIndex] : null;

    public void Complete()
    {
        List<StageCharacterOfferPool> forAll =
        [
            .. Enum.GetValues<PlayerType>()
                .Where(hero => blessingPool.Count > 0 && hero != PlayerType.Total)
                .Select(hero => new StageCharacterOfferPool { playerType = hero, blessingPool = blessingPool }),
        ];
        foreach (StageSetting stage in stages)
        {
            if (stage.characterOfferPools.Count == 0)
                stage.characterOfferPools = forAll;
            if (stage.karmaPositivePool.Count == 0)
                stage.karmaPositivePool = karmaPositivePool;
            if (stage.karmaNegativePool.Count == 0)
                stage.karmaNegativePool = karmaNegativePool;
        }
    }
}
