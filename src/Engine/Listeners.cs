/*
 * Calls the listeners of an event one after another on the caller's thread, each in its own try,
 * where a plain Invoke would end at the first exception. What a listener throws goes through
 * Report to the log, and the caller learns nothing of it. The overloads do the same for events
 * with none to three arguments.
 */
namespace Engine;

/// <summary>Raises events so that a listener who fails keeps none of the others from hearing them.</summary>
public static class Listeners
{
    public static void Tell(this Action? listeners, string area, object? teller = null)
    {
        // An event without listeners is null and gives an empty round. The list is fixed when the
        // round begins: a listener removed by an earlier one is still called, and a newcomer waits
        // for the next event.
        foreach (Action listener in Delegate.EnumerateInvocationList(listeners))
            try
            {
                listener();
            }
            catch (Exception problem)
            {
                Report(area, teller, problem);
            }
    }

    public static void Tell<T>(this Action<T>? listeners, T what, string area, object? teller = null)
    {
        foreach (Action<T> listener in Delegate.EnumerateInvocationList(listeners))
            try
            {
                listener(what);
            }
            catch (Exception problem)
            {
                Report(area, teller, problem);
            }
    }

    public static void Tell<T, TOther>(this Action<T, TOther>? listeners, T what, TOther other, string area)
    {
        foreach (Action<T, TOther> listener in Delegate.EnumerateInvocationList(listeners))
            try
            {
                listener(what, other);
            }
            catch (Exception problem)
            {
                Report(area, null, problem);
            }
    }

    public static void Tell<T, TOther, TLast>(
        this Action<T, TOther, TLast>? listeners,
        T what,
        TOther other,
        TLast last,
        string area
    )
    {
        foreach (Action<T, TOther, TLast> listener in Delegate.EnumerateInvocationList(listeners))
            try
            {
                listener(what, other, last);
            }
            catch (Exception problem)
            {
                Report(area, null, problem);
            }
    }

    /// <summary>
    /// For the area "application" without a teller the line reads "[application] a listener
    /// failed".
    /// </summary>
    static void Report(string area, object? teller, Exception problem) =>
        Log.Error(teller is null ? $"[{area}] a listener failed" : $"[{area}] a listener of {teller} failed", problem);
}
