/// <summary>The story that a new player sees first. There is none yet, so it is never due.</summary>
public partial class TransitionCanvasManager
{
    public bool IsFirstRunOpeningPlaying => false;
    public bool IsFirstRunOpeningPending => false;
}
