/// <summary>The rooms in which foes come in waves.</summary>
public partial class WaveModeManager : Singleton<WaveModeManager>
{
    /// <summary>The whole room is seen.</summary>
    public bool IsViewActive { get; set; }

    public static bool FullVisibilityActive => Instance is { IsViewActive: true };

    protected override void SceneLeft() => IsViewActive = false;
}
