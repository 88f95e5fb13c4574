/*
 * Builds a small game without the real content, in which tests can watch the order of a popup's
 * life. Popups made by Add write each stage into the one list Told, so the order can also be read
 * across several of them. Time passes only through Run or a step of the game.
 */
using System.Collections;
using Engine;

/// <summary>A game with a stack, a pause and popups that write down what happens to them.</summary>
sealed class PopupTable : IDisposable
{
    public PopupTable()
    {
        // Log and Told are set by their initializers, which run before this body, so both are
        // ready here.
        Game = new Game(log: Log);
        var input = new Input();
        Game.Add(input);
        Game.Add(new PlayerInputAction(input));
        Game.Add(new KeyValueStore(new ForgetfulFiles()));
        SceneObject managers = new("Managers");
        Manager = managers.Add(new GameManager());
        Stack = managers.Add(new UIManager());
        SleepingManagers.Add();
        Canvas = new SceneObject("Canvas");
        Canvas.Add(new Box { fill = new(0, 0, 0, 0) });
        Game.Step();
    }

    public TestLog Log { get; } = new();
    public Game Game { get; }
    public GameManager Manager { get; }
    public UIManager Stack { get; }
    public SceneObject Canvas { get; }
    public List<string> Told { get; } = [];

    public TestPopup Add(string name, SceneObject? group = null)
    {
        // Made outside the tree and switched off before it gets its parent, so that it isn't
        // active before it is opened.
        SceneObject thing = SceneObject.Detached(name);
        thing.Add(new Box { size = new(400, 300) });
        TestPopup popup = thing.Add(new TestPopup { Told = Told });
        thing.IsOn = false;
        thing.SetParent(group ?? Canvas);
        return popup;
    }

    public void Run(float seconds)
    {
        // Rounds up, so any time above zero makes at least one step.
        for (int steps = (int)MathF.Ceiling(seconds * Clock.StepsPerSecond); steps > 0; steps--)
            Game.Step();
    }

    public void Dispose() => Game.Dispose();
}

sealed class TestPopup : PopupUI
{
    public required List<string> Told { get; init; }
    /// <summary>
    /// This and the next two run inside their stage, after its entry has been written, so what they
    /// set off is listed behind it.
    /// </summary>
    public Action? Filled { get; set; }
    public Action? Appeared { get; set; }
    public Action? Left { get; set; }
    public bool FailsToClose { get; set; }

    protected override void AutoWireReferences()
    {
        Told.Add("initialize");
        base.AutoWireReferences();
    }

    public override IEnumerator CloseSequence()
    {
        IEnumerator closing = base.CloseSequence();
        try
        {
            while (closing.MoveNext())
            {
                // Looked at after each step of the real sequence, so the closing has already begun
                // when it fails.
                if (FailsToClose)
                    throw new InvalidOperationException("the board is gone");
                yield return closing.Current;
            }
        }
        finally
        {
            // Also told when the closing fails or is broken off halfway.
            Told.Add("gone");
        }
    }

    protected override void OnOpen()
    {
        // Tells whether the popup was filled before or after its object became active.
        Told.Add(Object.IsActive ? "fill while active" : "fill");
        Filled?.Invoke();
    }

    protected override void OnClose() => Told.Add("OnClose");

    protected override void Shown()
    {
        Told.Add("shown");
        Appeared?.Invoke();
    }

    protected override void Dismissed()
    {
        Told.Add("dismissed");
        Left?.Invoke();
    }

    protected override void Enabled()
    {
        Told.Add("active");
        base.Enabled();
    }
}
