using Engine;

/// <summary>The rooms of the special modes. Puzzles are seen as a whole, without darkness.</summary>
public partial class EventModeManager : Singleton<EventModeManager>
{
    public bool hideLightingOverlay = true;

    /// <summary>The one that shows a puzzle as a whole.</summary>
    public Camera? ViewCamera { get; set; }

    public static bool FullVisibilityActive => Instance is { ViewCamera: not null, hideLightingOverlay: true };

    protected override void SceneLeft() => ViewCamera = null;
}
