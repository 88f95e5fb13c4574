using System.Collections;

namespace Engine;

/// <summary>The handle of a sequence in time. It can be stopped and waited for, also after its end.</summary>
public sealed class Routine : IEnding
{
    readonly Routines _routines;
    readonly Type _steps;

    // The iterator that runs now, and those that wait for its end because they have yielded it. Most routines have one
    // part only, and a fight starts thousands: those need no stack.
    IEnumerator? _innermost;
    Stack<IEnumerator>? _around;

    // What the newest yield waits for.
    object? _wait;

    // The step of the newest stretch: the next one comes in a later step at the earliest.
    long _restsIn;

    // Its code is running now, so a stop must wait for the end of the stretch.
    bool _inStretch,
        _stopWanted,
        _ending;

    internal Routine(Routines routines, IEnumerator steps, Component? owner)
    {
        _routines = routines;
        Owner = owner;
        _steps = steps.GetType();
        _innermost = steps;
    }

    public bool HasEnded { get; private set; }

    internal Component? Owner { get; }
    internal int Place { get; set; }
    internal bool WaitsForEndOfStep => _wait == Wait.EndOfStep;

    /// <summary>Built only for a message: routines start at every hit, and hardly any fails.</summary>
    string Name => (Owner is null ? "" : Owner.GetType().Name + ".") + MethodOf(_steps.Name);

    /// <summary>Goes on after an error of the inner routine, which would otherwise end the outer one too.</summary>
    public static IEnumerator Guarded(IEnumerator routine, Action<Exception> onError) => new Guard(routine, onError);

    /// <summary>
    /// Runs its `finally` blocks at once, innermost first. A routine that stops itself ends its stretch before that.
    /// </summary>
    public void Stop()
    {
        if (_ending)
            return;
        if (_inStretch)
            _stopWanted = true;
        else
            End();
    }

    /// <summary>Goes on if its wait is over.</summary>
    internal void Step(long step)
    {
        if (_inStretch || step <= _restsIn)
            return;
        try
        {
            if (_wait is IEnding { HasEnded: false } or Task { IsCompleted: false })
                return;
        }
        catch (Exception problem)
        {
            Fail(problem);
            // A guard may have caught the error. Its routine goes on, and the failing wait must not be asked again.
            _wait = null;
        }
        if (!HasEnded)
            Stretch(step);
    }

    /// <summary>Runs up to the next wait.</summary>
    internal void Stretch(long step)
    {
        _inStretch = true;
        _restsIn = step;
        try
        {
            if (_wait is Task { IsCompletedSuccessfully: false } task)
                task.GetAwaiter().GetResult();
        }
        catch (Exception problem)
        {
            Fail(problem);
        }
        _wait = null;
        // The guard that caught the error may have stopped it.
        bool rests = _stopWanted;
        while (!rests && _innermost is { } part)
            try
            {
                rests = Advance(part);
            }
            catch (Exception problem)
            {
                Fail(problem);
                rests = _stopWanted;
            }
        _inStretch = false;
        if (!HasEnded && (_stopWanted || _innermost is null))
            End();
    }

    /// <summary>Runs the part up to its next yield. True when the stretch ends there.</summary>
    bool Advance(IEnumerator part)
    {
        if (!part.MoveNext())
        {
            Leave();
            Close(part);
            return false;
        }
        if (_stopWanted)
            return true;
        object? next = part.Current;
        if (next is IEnumerator inner)
        {
            (_around ??= new()).Push(part);
            _innermost = inner;
            return false;
        }
        if (next is not (null or IEnding or Task))
            throw new InvalidOperationException($"A routine can't wait for a {next.GetType().Name}.");
        if (next is Wait wait && Owner is not null)
            wait.Begin(Owner.Object);
        _wait = next;
        return true;
    }

    void Fail(Exception problem)
    {
        // Up to the nearest guard; without one everything ends, as an exception leaves all calls that it passes.
        while (Leave() is { } part)
        {
            Close(part);
            if (part is not Guard guard)
                continue;
            try
            {
                guard.OnError(problem);
                return;
            }
            catch (Exception worse)
            {
                problem = worse;
            }
        }
        // A cancelled routine has done nothing wrong, so nothing is logged.
        if (problem is not OperationCanceledException)
            Log.Error($"[routine] {Name} ended by an error", problem);
        End();
    }

    void End()
    {
        _ending = true;
        while (Leave() is { } part)
            Close(part);
        HasEnded = true;
        _routines.Remove(this);
    }

    /// <summary>Null when all parts have been left.</summary>
    IEnumerator? Leave()
    {
        IEnumerator? left = _innermost;
        _innermost = _around is { Count: > 0 } ? _around.Pop() : null;
        return left;
    }

    void Close(IEnumerator part)
    {
        try
        {
            (part as IDisposable)?.Dispose();
        }
        catch (Exception problem)
        {
            Log.Error($"[routine] {Name} failed while cleaning up", problem);
        }
    }

    /// <summary>
    /// The compiler names an iterator after its method: "&lt;Co_Open&gt;d__3", or "&lt;&lt;Open&gt;g__Co_Inner|0&gt;d"
    /// for a local one.
    /// </summary>
    static string MethodOf(string type)
    {
        int local = type.IndexOf("g__", StringComparison.Ordinal),
            end = type.IndexOf(local < 0 ? '>' : '|');
        int start = local < 0 ? 1 : local + 3;
        return end > start ? type[start..end] : type;
    }

    sealed class Guard(IEnumerator inner, Action<Exception> onError) : IEnumerator
    {
        bool _isGiven;

        public object Current => inner;
        public Action<Exception> OnError => onError;

        /// <summary>Gives the guarded routine, once.</summary>
        public bool MoveNext()
        {
            bool isFirst = !_isGiven;
            _isGiven = true;
            return isFirst;
        }

        public void Reset() => throw new NotSupportedException();
    }
}
