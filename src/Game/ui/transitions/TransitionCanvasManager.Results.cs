/// <summary>Results lie on this canvas, in front of the covers.</summary>
public partial class TransitionCanvasManager
{
    bool _isResultPanelVisible = false;

    public bool IsResultPanelVisible() => _isResultPanelVisible;
}
