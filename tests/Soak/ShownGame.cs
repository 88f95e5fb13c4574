using Engine;

/// <summary>A game with its picture after each step, and what both cost.</summary>
sealed class ShownGame(GameDriver driver)
{
    readonly SpriteList _seen = new();

    public void Step()
    {
        driver.Step();
        Draw();
    }

    /// <param name="first">Done in the first step, which pays for it.</param>
    /// <returns>The longest step, in milliseconds.</returns>
    public double Run(float seconds = 1, Action? first = null) =>
        RunSteps((int)MathF.Ceiling(seconds * Clock.StepsPerSecond - 0.001f), step =>
        {
            if (step == 0)
                first?.Invoke();
        });

    /// <param name="act">Done in each step.</param>
    /// <inheritdoc cref="Run"/>
    public double RunSteps(int steps, Action<int> act)
    {
        double longest = 0;
        for (int step = 0; step < steps; step++)
        {
            double start = WorkTime.Milliseconds;
            act(step);
            Step();
            longest = Math.Max(longest, WorkTime.Milliseconds - start);
        }
        return Math.Round(longest, 1);
    }

    /// <summary>Whoever comes to a screen has seen another before, and its letters and frames with it.</summary>
    public void VisitGate() => Visit<DungeonEnterPopupUI>(static gate => gate.OpenForDungeonEntry(null));

    /// <inheritdoc cref="VisitGate"/>
    public void Visit<T>(Action<T>? open = null)
        where T : PopupUI
    {
        T popup = Popups.Get<T>();
        if (open is null)
            popup.Open();
        else
            open(popup);
        Run();
        popup.Close();
        Run();
    }

    /// <summary>What a second leaves behind. In one of several nothing else needs memory.</summary>
    public long BytesASecond(int seconds = 5) =>
        Enumerable
            .Range(0, seconds)
            .Min(_ =>
            {
                long before = GC.GetAllocatedBytesForCurrentThread();
                for (int step = 0; step < Clock.StepsPerSecond; step++)
                    Step();
                return GC.GetAllocatedBytesForCurrentThread() - before;
            });

    /// <summary>
    /// What a picture leaves behind while a countdown is shown: most show the same second as the one before.
    /// </summary>
    public long BytesOfAPicture()
    {
        const int Pictures = 600,
            StepsOfPicture = 2;
        var bytes = new long[Pictures];
        for (int i = 0; i < Pictures; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            for (int step = 0; step < StepsOfPicture; step++)
                driver.Step();
            Draw();
            bytes[i] = GC.GetAllocatedBytesForCurrentThread() - before;
        }
        Array.Sort(bytes);
        return bytes[Pictures * 9 / 10];
    }

    void Draw()
    {
        _seen.Clear();
        driver.Game.Screens.Draw(_seen);
    }
}
