/*
 * Tests a mark that says content has been checked, and the reading that takes content as checked.
 * The first test sets the mark anew before each change to the files and expects that change to
 * undo it. The second reads the same folder both ways and compares the results: templates by the
 * objects they make, named records by walking through their fields. Compare gathers what differs
 * in a list, which is asserted empty at the end.
 */
using System.Collections;
using System.Reflection;
using Engine;
using Xunit;

public sealed class CheckedContentTests
{
    /// <summary>
    /// DeclaredOnly goes with the walk up BaseType in Compare: each class gives its own fields
    /// once, and private fields of base classes are reached too, which reflection leaves out when
    /// asked for the derived type.
    /// </summary>
    const BindingFlags OwnFields =
        BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    /// <summary>
    /// Gathered and not asserted one by one, so that a failing run names all differences it met,
    /// with their paths.
    /// </summary>
    readonly List<string> _differences = [];
    /// <summary>
    /// Objects of the first side that were already visited. Without it, records that refer to each
    /// other would send Compare round for ever. It goes by reference, as equal records may still be
    /// two objects, and value types stay out because boxing makes a new object each time.
    /// </summary>
    readonly HashSet<object> _compared = new(ReferenceEqualityComparer.Instance);

    [Fact]
    public void Whatever_is_saved_or_gone_since_the_check_needs_another()
    {
        using var place = new TestFolder();
        string folder = place.FullPath,
            baked = place["baked"],
            one = place["one.json"],
            other = place["other.xml"];
        Directory.CreateDirectory(baked);
        foreach (string file in new[] { Path.Combine(baked, PictureBook.FileName), one, other })
            File.WriteAllText(file, "{}");
        Assert.False(CheckedContent.IsMarked(folder, baked));
        // The order matters: the file that is moved away has to be back before it can be deleted.
        // The first and the last change write the same text again, so the content cannot give them
        // away, but the time of writing can.
        foreach (
            Action change in new Action[]
            {
                () => File.WriteAllText(one, "{}"),
                () => File.Move(other, place["another.xml"]),
                () => File.Move(place["another.xml"], other),
                () => File.Delete(other),
                () => File.WriteAllText(Path.Combine(baked, PictureBook.FileName), "{}"),
            }
        )
        {
            // The change of the round before has undone the mark, so it has to be set again.
            CheckedContent.SetMark(folder, baked);
            // As when the game is copied, which keeps no times.
            foreach (string file in Directory.GetFiles(folder, "*", SearchOption.AllDirectories))
                File.SetLastWriteTimeUtc(file, DateTime.UtcNow.Date.AddDays(-1));
            // Guards the next assertion: the mark must survive the new times, or its loss after
            // the change would prove nothing.
            Assert.True(CheckedContent.IsMarked(folder, baked));
            change();
            Assert.False(CheckedContent.IsMarked(folder, baked));
        }
    }

    [Fact]
    public void Read_only_when_it_is_needed_everything_is_the_same()
    {
        using GameDriver driver = GameDriver.Start();
        string folder = ContentFolder.Find(),
            baked = PictureBook.FindFolder();
        PictureBook pictures = PictureBook.Load(baked, Path.Combine(folder, "art", "clips"));
        SoundBook sounds = SoundBook.Load(baked);
        // Both readings share the pictures and sounds. The templates of the second one are then
        // prepared on several threads at once, so preparing one must not disturb another.
        Content whole = GameStart.ReadContent(folder, pictures, sounds),
            needed = GameStart.ReadContent(folder, pictures, sounds, out _, isChecked: true);
        // As a start does it beside the game.
        Parallel.ForEach(needed.All<Template>(), template => template.Prepare());
        // Compares in order, so a template that is missing or stands elsewhere fails as well.
        Assert.Equal(whole.All<Template>().Select(Look), needed.All<Template>().Select(Look));
        Compare(Field(whole, "_named"), Field(needed, "_named"), "");
        Assert.True(_differences.Count == 0, string.Join("\n", _differences));
    }

    /// <summary>A check that changes its record would leave it unchanged in the player's game.</summary>
    void Compare(object? one, object? other, string where)
    {
        // Plain values end the walk. A null on one side alone is a difference, and two nulls are
        // equal.
        if (one is null || other is null || one is string || one.GetType().IsPrimitive || one.GetType().IsEnum)
        {
            if (!Equals(one, other))
                _differences.Add($"{where}: {one} and {other}");
        }
        else if (
            one is Template or Picture or SoundClip or Type or Delegate or Component
            || !one.GetType().IsValueType && !_compared.Add(one)
        )
            return;
        else if (one is IEnumerable several)
        {
            // Goes by position, so dictionaries and sets must also list their entries in the same
            // order. With unequal lengths just the two counts are noted.
            object?[] mine = [.. several.Cast<object?>()];
            object?[] its = [.. ((IEnumerable)other).Cast<object?>()];
            if (mine.Length != its.Length)
                _differences.Add($"{where}: {mine.Length} and {its.Length}");
            else
                for (int i = 0; i < mine.Length; i++)
                    Compare(mine[i], its[i], $"{where}/{i}");
        }
        else
            for (Type? type = one.GetType(); type is not null; type = type.BaseType)
                foreach (FieldInfo field in type.GetFields(OwnFields))
                    Compare(field.GetValue(one), field.GetValue(other), $"{where}/{one.GetType().Name}.{field.Name}");
    }

    /// <summary>
    /// The name is a string, so renaming the field still compiles, and the test then fails here on
    /// a null.
    /// </summary>
    static object Field(object of, string name) =>
        of.GetType().GetField(name, BindingFlags.Instance | BindingFlags.NonPublic).GetValue(of);

    /// <summary>
    /// Two readings never share the objects they make, so what a template makes is turned into text
    /// and destroyed again.
    /// </summary>
    static string Look(Template template)
    {
        SceneObject made = template.Make().Object;
        string parts = Parts(made);
        made.Destroy();
        return parts;
    }

    /// <summary>
    /// Calls itself for the children. Components count by type alone, so a different value inside
    /// one goes unnoticed here.
    /// </summary>
    static string Parts(SceneObject at) =>
        $"{at.Name} {at.LocalPosition} {string.Join(' ', at.Components.Select(one => one.GetType().Name))} "
        + $"({string.Join(", ", at.Children.Select(Parts))})";
}
