using Engine;

/// <summary>Keeps the hero in view.</summary>
public partial class CameraController : Singleton<CameraController>
{
    public bool isFollowing = true;

    /// <summary>Follows the first hero.</summary>
    public void FallowStart() { }
    public void SetTarget(SceneObject target) { }

    /// <summary>Follows that object and is there at once.</summary>
    public void PrepareFollowTargetImmediate(SceneObject? target) { }
    public void SnapToTargetImmediate() { }

    /// <summary>In seconds and cells. A new one takes the place of the old one.</summary>
    public void ShakeCamera(float duration, float magnitude) { }
}
