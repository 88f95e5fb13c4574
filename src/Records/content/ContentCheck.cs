using System.Globalization;
using System.Runtime.CompilerServices;

/// <summary>
/// A record or component that can check itself. That happens once everything is read, and is skipped when the same
/// files have passed before. So a check must not change anything.
/// </summary>
public interface IChecked
{
    void Check(ContentCheck check);
}

/// <summary>A record that works out by itself what its file leaves out. That happens once everything is read.</summary>
public interface ICompleted
{
    void Complete();
}

/// <summary>Takes the mistakes that a record finds in itself, and finds the line of each.</summary>
public sealed class ContentCheck
{
    readonly ContentFile _file;
    readonly ContentNode _node;

    internal ContentCheck(ContentFile file, ContentNode node) => (_file, _node) = (file, node);

    /// <summary>`check.That(speed > 0, speed)` says: "speed: expected speed > 0, found -1".</summary>
    public void That<T>(
        bool isRight,
        T field,
        [CallerArgumentExpression(nameof(isRight))] string expected = "",
        [CallerArgumentExpression(nameof(field))] string name = ""
    )
        where T : notnull
    {
        if (!isRight)
            Mistake(string.Create(CultureInfo.InvariantCulture, $"{name}: expected {expected}, found {field}"), name);
    }

    /// <summary>All records of a class, for what must fit together.</summary>
    public IEnumerable<T> All<T>()
        where T : class => _file.All<T>();

    /// <summary>All records of its class that are read before this one, for what only one of them may have.</summary>
    public IEnumerable<T> AllBefore<T>(T record)
        where T : ContentRecord => All<T>().TakeWhile(other => other.Name != record.Name);

    /// <param name="index">Of the element that is wrong, where the field is a list.</param>
    public void Mistake(string text, string field = "", int? index = null)
    {
        ContentNode at = _node.Part(field) ?? _node;
        _file.Mistake(index is { } place && place < at.Parts.Count ? at.Parts[place] : at, text);
    }

    /// <summary>For what looks odd but can be played. The game starts all the same.</summary>
    public void Warn(string text, string field = "") => _file.Warn(_node.Part(field) ?? _node, text);
}
