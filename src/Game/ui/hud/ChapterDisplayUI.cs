using Engine;

/// <summary>The name of the stage in which the hero is, or of the special mode.</summary>
public sealed class ChapterDisplayUI : Component
{
    /// <summary>If it is left out, the text on the same object is used.</summary>
    public Text? chapterText;

    Text Text => chapterText ??= Object.Need<Text>();

    protected override void Enabled()
    {
        EventManager.Instance.OnRoomEnter += RoomEntered;
        UpdateChapterText();
    }

    protected override void Disabled() => EventManager.Instance.OnRoomEnter -= RoomEntered;

    void RoomEntered(Room room) => UpdateChapterText();

    /// <summary>The text follows the language by itself.</summary>
    void UpdateChapterText()
    {
        if (GameManager.Instance.Mode?.Title is { } title)
            Text.Show(title);
        else if (SaveLoadDataManager.Instance.CurrentStage is not StageType.None and var stage)
            Text.WriteBy(() => StageNames.Of(stage).Name);
    }
}
