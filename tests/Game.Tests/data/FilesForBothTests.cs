/*
 * Finds content folders that game and server both read into record classes of their own, and
 * checks that a field missing from a file ends up with the same value on both sides. RecordsIn
 * maps each folder to its class by reflection, and Differences creates a blank record of both
 * classes and compares the fields they share. The differences are gathered before the assert, so
 * one run shows them all.
 */
using System.Collections;
using System.Reflection;
using System.Runtime.CompilerServices;
using Server;
using Xunit;

/// <summary>Files that game and server both read, each as far as it needs them.</summary>
public sealed class FilesForBothTests
{
    [Fact]
    public void What_a_file_leaves_out_is_the_same_for_game_and_server()
    {
        Dictionary<string, Type> game = RecordsIn(typeof(GameStart).Assembly),
            server = RecordsIn(typeof(GameServer).Assembly);
        string[] shared = [.. server.Keys.Intersect(game.Keys)];
        // Without a shared folder the test would compare nothing and pass.
        Assert.NotEmpty(shared);
        string[] different =
        [
            .. shared.SelectMany(folder =>
                Differences(server[folder], game[folder]).Select(field => $"{folder}: {field}")
            ),
        ];
        Assert.True(different.Length == 0, string.Join("\n", different));
    }

    /// <summary>
    /// A class may stand for several folders, but ToDictionary throws if two classes of one
    /// assembly claim the same folder.
    /// </summary>
    static Dictionary<string, Type> RecordsIn(Assembly assembly) =>
        (
            from type in assembly.GetTypes()
            where !type.IsAbstract
            from folder in type.GetCustomAttributes<FolderAttribute>()
            from path in folder.Paths
            select (path, type)
        ).ToDictionary();

    /// <summary>
    /// Walks the fields of the first record, so a field that the second has alone is passed over.
    /// Both classes need a constructor without parameters.
    /// </summary>
    static IEnumerable<string> Differences(Type record, Type other)
    {
        object made = Activator.CreateInstance(record),
            otherMade = Activator.CreateInstance(other);
        foreach (FieldInfo field in record.GetFields(BindingFlags.Instance | BindingFlags.Public))
        {
            // A field that a file must give can't be left out.
            if (other.GetField(field.Name) is not { } same || IsRequired(field) || IsRequired(same))
                continue;
            // For a list or an array this is the type of its elements, and for a dictionary that
            // of its values, so records inside them are compared too.
            Type type = PartOf(field.FieldType),
                otherType = PartOf(same.FieldType);
            if (type != otherType && IsRecord(type) && IsRecord(otherType))
                foreach (string inside in Differences(type, otherType))
                    yield return $"{field.Name}.{inside}";
            else if (field.GetValue(made) is not ICollection)
            {
                // Compared as text because each side may have its own enum with the same words,
                // and these would never be equal as objects. Null becomes an empty text here.
                string here = $"{field.GetValue(made)}",
                    there = $"{same.GetValue(otherMade)}";
                if (here != there)
                    yield return $"{field.Name} is \"{here}\" on the server and \"{there}\" in the game";
            }
        }
    }

    static bool IsRequired(FieldInfo field) => field.IsDefined(typeof(RequiredMemberAttribute));

    /// <summary>
    /// A string is a class as well but holds a plain value, so it is compared and not entered.
    /// </summary>
    static bool IsRecord(Type type) => type.IsClass && type != typeof(string);

    /// <summary>The type of what a list holds; of any other field, its own.</summary>
    static Type PartOf(Type field) =>
        field.GetElementType()
        ?? (field.IsGenericType && field.IsAssignableTo(typeof(IEnumerable)) ? field.GetGenericArguments()[^1] : field);
}
