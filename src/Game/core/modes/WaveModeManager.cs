using Engine;

/// <summary>The rooms in which foes come in waves.</summary>
public partial class WaveModeManager : Singleton<WaveModeManager>
{
    /// <summary>The whole room is seen.</summary>
    public bool IsViewActive { get; set; }

    public static bool FullVisibilityActive => Instance is { IsViewActive: true };

    /// <summary>Null while no chapter is chosen.</summary>
    public WaveModeStageDefinition? GetSelectedStage() => SaveLoadDataManager.Instance?.Progress is not { } progress ? null
        : Game.Find<Content>()?.All<WaveModeChapterDefinition>().FirstOrDefault(chapter => chapter.ChapterId == progress.selectedWaveModeChapterId)?.GetStage(progress.selectedEventModeLevel);

    protected override void SceneLeft() => IsViewActive = false;
}
