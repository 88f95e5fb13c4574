/// <summary>Stages that are played one after another.</summary>
[Folder("campaign/stages")]
public sealed class ChapterData : ContentRecord
{
    // Nothing reads these two: the campaign names its chapters, and finds these stages by the record's name.
    public string chapterName = "";
    public int chapterID;

    public List<StageSetting> stages = [];

    public StageSetting? GetStageSetting(int stageIndex) =>
        stageIndex >= 0 && stageIndex < stages.Count ? stages[stageIndex] : null;
}
