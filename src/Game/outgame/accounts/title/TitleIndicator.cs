using Engine;

namespace OutGame.Boot;

/// <summary>Shows what the castle is doing, and how far it has come. Before that it shows the call to tap.</summary>
public sealed class TitleIndicator : Component
{
    const float LeastPerSecond = 0.3f,
        PartPerSecond = 0.6f;

    public required Box loadingBarGroup,
        start;
    public required Image loadingBar;
    public required Text loadingText;

    Seen _seen;
    float _target;

    enum Seen
    {
        Nothing,
        Call,
        Words,
        Bar,
    }

    /// <param name="key">The key of the text for what is being done.</param>
    public void Start(string key)
    {
        _seen = Seen.Bar;
        loadingText.Show(key);
    }

    /// <summary>Only words, such as why it doesn't go on.</summary>
    public void Say(string text)
    {
        _seen = Seen.Words;
        loadingText.Value = text;
    }

    public void Stop() => _seen = Seen.Nothing;

    /// <summary>The title waits for the player.</summary>
    public void Call() => _seen = Seen.Call;

    /// <summary>The goal of the bar, which never goes back.</summary>
    public void Reach(float part) => _target = part;

    /// <summary>Sets the bar at once, also back.</summary>
    public void Jump(float part) => loadingBar.filled = _target = part;

    protected override void LateUpdate()
    {
        start.Object.IsOn = _seen == Seen.Call;
        loadingBarGroup.Object.IsOn = _seen == Seen.Bar;
        loadingText.Object.IsOn = _seen is Seen.Bar or Seen.Words;
        if (_seen == Seen.Bar && loadingBar.filled < _target)
            loadingBar.filled = Math.Min(
                _target,
                loadingBar.filled
                    + Math.Max(LeastPerSecond, (_target - loadingBar.filled) * PartPerSecond) * Object.Delta
            );
    }
}
