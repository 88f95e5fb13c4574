/*
 * Reads one parsed node as the type that a field asks for and lists a mistake where it doesn't
 * fit. Value picks a reader by the type, in a fixed order. Lists and dictionaries call it again
 * for each element, and Fill for each field, so nested data is read by recursion. Null stands for
 * failure here, and the mistake is listed before Value hands it on. A text for a class is looked
 * up as a name if the class has files, and is otherwise left to the type's own parser.
 */
using System.Collections;
using System.Globalization;
using System.Numerics;
using System.Reflection;

/// <summary>Turns what is written in a file into the value of a field, by the field's type.</summary>
public sealed partial class ContentFile
{
    /// <summary>Null when the node doesn't fit, which is then listed as a mistake.</summary>
    public object? Value(ContentNode node, Type type)
    {
        // An int? is read like an int: boxed, the two are the same, so the field can take the
        // result.
        type = Nullable.GetUnderlyingType(type) ?? type;
        // Null already means failure, so a written null can't be passed on as a value. A field
        // that is left out keeps what its class gave it.
        if (node is { Kind: ContentKind.Word, Text: "null" })
            return Failed(node, $"{node.Name}: expected {Describe(type)}; what isn't there is left out");
        if (type == typeof(string))
            return node.IsText ? node.Text : Wrong(node, "a text");
        if (type.IsEnum)
            return Word(node, type);
        // A bool is primitive too, so it must be caught before the numbers. Only the lower-case
        // words count: "True" is a mistake.
        if (type == typeof(bool))
            return node.Text switch
            {
                "true" when IsPlain(node) => true,
                "false" when IsPlain(node) => false,
                _ => Wrong(node, "true or false"),
            };
        if (type.IsPrimitive)
            return Number(node, type);
        if (type == typeof(Vector2) || type == typeof(Vector3))
            return Vector(node, type);
        // Lists and dictionaries come before the test for a text, because an attribute such as "a,
        // b" would otherwise be looked up as one single name.
        if (ElementOf(type) is { } element)
            return List(node, type, element);
        if (Is(type, typeof(Dictionary<,>)))
            return Dictionary(node, type);
        if (node.IsText)
            return _all.Content.HasNames(type) ? Named(node, type) : Parsed(node, type);
        // The entry of this template is a record that exists already.
        if (node == _entry)
            return Named(new(ContentKind.Attribute, node.Line, node.Name, Name), type);
        // Make has listed the mistake already.
        if (Make(node, type) is not { } record)
            return null;
        // A record "skill" inside the file "hero" is called "hero.skill", however deep it stands.
        // One whose node has no name, gets the file's name alone. This only names it: it isn't
        // added to the content, so Find doesn't know it.
        if (record is ContentRecord named)
            named.Name = node.Name == "" ? Name : $"{Name}.{node.Name}";
        // A struct is boxed here, and Fill sets the fields in that same box. After a mistake in a
        // field the record is still returned, only without that field.
        Fill(record, node);
        return record;
    }

    /// <summary>What a mistake says that a field expects.</summary>
    public string Describe(Type type)
    {
        if (type == typeof(string))
            return "a text";
        if (type == typeof(bool))
            return "true or false";
        if (type.IsEnum)
            return Words(type);
        if (type.IsPrimitive)
            return type == typeof(float) || type == typeof(double) ? "a number" : "a whole number";
        // Goes down through nested lists: for a List<int> it gives "a list, each a whole number".
        if (ElementOf(type) is { } element)
            return $"a list, each {Describe(element)}";
        return _all.Content.HasNames(type) ? $"the name of a {type.Name}" : $"a {type.Name}";
    }

    static string Words(Type type)
    {
        string[] words = Enum.GetNames(type);
        // Up to 20 words are all listed, as the 18 of AstraRewardType are. Beyond that the message
        // would grow too long, so it gives one example.
        return words.Length > 20
            ? $"a word of {type.Name}, such as {words[0]}"
            : (type.IsDefined(typeof(FlagsAttribute)) ? "any of " : "one of ") + string.Join(", ", words);
    }

    /// <summary>Attributes have no quotes of their own, so a number in one looks like a text.</summary>
    static bool IsPlain(ContentNode node) =>
        node.Kind is ContentKind.Attribute or ContentKind.Number or ContentKind.Word;

    /// <summary>
    /// The type of the elements, or null for what is no list. Only one-dimensional arrays and List
    /// itself count, not interfaces such as IReadOnlyList.
    /// </summary>
    static Type? ElementOf(Type type)
    {
        if (type.IsSZArray)
            return type.GetElementType();
        return Is(type, typeof(List<>)) ? type.GetGenericArguments()[0] : null;
    }

    /// <summary>
    /// Compares the generic definition itself, so a class derived from it doesn't match.
    /// </summary>
    static bool Is(Type type, Type generic) => type.IsGenericType && type.GetGenericTypeDefinition() == generic;

    object? Number(ContentNode node, Type type)
    {
        CultureInfo plain = CultureInfo.InvariantCulture;
        if (!IsPlain(node))
            return Wrong(node, Describe(type));
        if (type == typeof(float))
        {
            bool isRead = float.TryParse(node.Text, NumberStyles.Float, plain, out float single);
            // TryParse also accepts "NaN", and turns 1e50 into infinity for a float. Neither may
            // get into the content.
            return isRead && float.IsFinite(single) ? single : Wrong(node, Describe(type));
        }
        if (type == typeof(double))
        {
            bool isRead = double.TryParse(node.Text, NumberStyles.Float, plain, out double real);
            return isRead && double.IsFinite(real) ? real : Wrong(node, Describe(type));
        }
        // Only digits and a sign in front are allowed, so "1.0" and "1e3" are refused even though
        // they are whole.
        if (!long.TryParse(node.Text, NumberStyles.AllowLeadingSign, plain, out long whole))
            return Wrong(node, Describe(type));
        try
        {
            // Both ways throw when the number is too large for the type, such as 300 for a byte,
            // instead of cutting it off silently.
            return type == typeof(int) ? checked((int)whole) : Convert.ChangeType(whole, type, plain);
        }
        catch (OverflowException)
        {
            return Wrong(node, $"a smaller number ({type.Name})");
        }
    }

    /// <summary>One word, or several for flags: as a list or joined by |.</summary>
    object? Word(ContentNode node, Type type)
    {
        if (node.IsText && WordOf(node.Text, type) is { } single)
            return single;
        string[] words =
            node.Kind == ContentKind.List ? [.. node.Parts.Select(part => part.Text)] : node.Text.Split('|');
        bool isList = node.Kind == ContentKind.List || words.Length > 1;
        // An unknown single word ends here, and so does a list for an enum without flags.
        if (!isList || !type.IsDefined(typeof(FlagsAttribute)))
            return Wrong(node, Words(type));
        // Flags are joined bit by bit: 1 and 4 give 5, and a word that is repeated changes
        // nothing. An empty list gives 0.
        long all = 0;
        foreach (string word in words)
        {
            if (WordOf(word, type) is not { } value)
                return Wrong(node, Words(type));
            all |= Convert.ToInt64(value);
        }
        return Enum.ToObject(type, all);
    }

    /// <summary>Numbers would be understood too, but say nothing to a reader.</summary>
    static object? WordOf(string written, Type type)
    {
        string word = written.Trim();
        // Enum.TryParse would take "A, B" for any enum and join the two values, so a comma is
        // refused. Upper and lower case must match.
        bool isWord = word.Length > 0 && (char.IsLetter(word[0]) || word[0] == '_') && !word.Contains(',');
        return isWord && Enum.TryParse(type, word, out object? value) ? value : null;
    }

    /// <summary>"1 2" or [1, 2]; one number stands for all axes.</summary>
    object? Vector(ContentNode node, Type type)
    {
        int count = type == typeof(Vector2) ? 2 : 3;
        string[] parts =
            node.Kind == ContentKind.List
                ? [.. node.Parts.Select(part => part.Text)]
                : node.Text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        Span<float> axes = stackalloc float[count];
        // For three axes, "5" gives 5 5 5, while "1 2" is refused. An empty text has no parts and
        // is refused as well.
        if (parts.Length != count && parts.Length != 1)
            return Wrong(node, $"{count} numbers such as \"1 2{(count == 2 ? "" : " 3")}\"");
        for (int i = 0; i < count; i++)
            if (
                !float.TryParse(
                    parts[parts.Length == 1 ? 0 : i],
                    NumberStyles.Float,
                    CultureInfo.InvariantCulture,
                    out axes[i]
                ) || !float.IsFinite(axes[i])
            )
                return Wrong(node, $"{count} numbers");
        return count == 2 ? new Vector2(axes) : new Vector3(axes);
    }

    /// <summary>In XML the tags inside are the elements, or an attribute holds them with commas between.</summary>
    object? List(ContentNode node, Type type, Type element)
    {
        IReadOnlyList<ContentNode> parts = node.Parts;
        // "1 2, 3 4" becomes two nodes, which can then be read as two vectors. Empty pieces are
        // dropped, so "a,,b" has two elements and an empty attribute gives an empty list. The
        // pieces keep line and name, so that mistakes point to the attribute.
        if (node.Kind == ContentKind.Attribute)
            parts =
            [
                .. node
                    .Text.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)
                    .Select(part => new ContentNode(ContentKind.Attribute, node.Line, node.Name, part)),
            ];
        else if (node.Kind is not (ContentKind.List or ContentKind.Tag))
            return Wrong(node, Describe(type));
        Array array = Array.CreateInstance(element, parts.Count);
        bool isWhole = true;
        // Goes on after a wrong element, so that the mistakes of all elements are listed at once.
        for (int i = 0; i < parts.Count; i++)
            if (Value(parts[i], element) is { } value)
                array.SetValue(value, i);
            else
                isWhole = false;
        // With a gap in it, the list would hold a null or a zero that nobody wrote.
        if (!isWhole)
            return null;
        if (type.IsArray)
            return array;
        // With the array as an argument, the runtime would first write and compile a method for each kind of list.
        if (element.IsValueType)
            return Activator.CreateInstance(type, array);
        var list = (IList)Activator.CreateInstance(type)!; // It gives null only for a nullable struct.
        foreach (object value in array)
            list.Add(value);
        return list;
    }

    /// <summary>In an attribute they stand as "one=1, two=2".</summary>
    object? Dictionary(ContentNode node, Type type)
    {
        Type key = type.GetGenericArguments()[0],
            content = type.GetGenericArguments()[1];
        ContentNode? pairs = node.Kind == ContentKind.Attribute ? PairsIn(node) : node;
        if (pairs is null)
            return Wrong(node, "pairs such as \"one=1, two=2\"");
        if (!pairs.HasFields)
            return Wrong(node, $"an object with a {content.Name} for each {key.Name}");
        // It gives null only for a nullable struct.
        var all = (IDictionary)Activator.CreateInstance(type)!;
        foreach (ContentNode part in pairs.Parts)
        {
            // The key is read by its type like any value, so it can be a number, an enum word or
            // the name of a record. As an attribute it needs no quotes to tell a number from a
            // text.
            object? name = Value(new(ContentKind.Attribute, part.Line, "key", part.Name), key);
            // A wrong pair is left out and the rest is still read. If the key is wrong, its value
            // isn't looked at, so mistakes in there show up only later.
            if (name is null || Value(part, content) is not { } value)
                continue;
            if (all.Contains(name))
                Mistake(part, $"{part.Name} stands here twice");
            // Add would throw for a key that is there already. This way the later value replaces
            // the earlier one, and the mistake is listed.
            all[name] = value;
        }
        return all;
    }

    /// <summary>
    /// Null when a piece has no "=". Only the first one divides, so "a=b=c" gives "b=c" for "a".
    /// The text is cut at the commas first, so no value can contain one.
    /// </summary>
    static ContentNode? PairsIn(ContentNode attribute)
    {
        var pairs = new ContentNode(ContentKind.Object, attribute.Line, attribute.Name);
        const StringSplitOptions Tidy = StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries;
        foreach (string pair in attribute.Text.Split(',', Tidy))
        {
            if (pair.Split('=', 2, StringSplitOptions.TrimEntries) is not [var name, var value])
                return null;
            pairs.Parts.Add(new(ContentKind.Attribute, attribute.Line, name, value));
        }
        return pairs;
    }

    /// <summary>
    /// For a class with files this gives the very object that the content holds, which may not be
    /// filled yet.
    /// </summary>
    object? Named(ContentNode node, Type type)
    {
        object? found = Find(type, node.Text);
        if (found is null)
            return Failed(node, $"{node.Name}: there is no {type.Name} \"{node.Text}\"");
        // Classes derived from one with files share its list of names, so a name can belong to a
        // sibling of the class that is asked for.
        return type.IsInstanceOfType(found)
            ? found
            : Failed(node, $"{node.Name}: expected a {type.Name}, but \"{node.Text}\" is a {found.GetType().Name}");
    }

    /// <summary>Where several classes are allowed, a word alone names one and leaves its fields as they are.</summary>
    object? OfKind(ContentNode node, Type type)
    {
        // Written out as an object with a "kind", the word takes the usual way through Make, which
        // finds the class.
        var written = new ContentNode(ContentKind.Object, node.Line, node.Name);
        written.Parts.Add(new(ContentKind.Attribute, node.Line, "kind", node.Text));
        return Value(written, type);
    }

    /// <summary>
    /// For types that read themselves from a text. The exceptions that they throw say what they expect.
    /// </summary>
    object? Parsed(ContentNode node, Type type)
    {
        if (Shape(type).Parse is not { } parse)
            return type.IsAbstract ? OfKind(node, type) : Wrong(node, $"an object with the fields of {type.Name}");
        // A parser takes the text alone, or the text and then a culture.
        object[] given = parse.GetParameters().Length == 1 ? [node.Text] : [node.Text, CultureInfo.InvariantCulture];
        try
        {
            // Without this flag the exception would arrive wrapped, and the filter below wouldn't
            // recognise it. Exceptions of other types pass through.
            return parse.Invoke(null, BindingFlags.DoNotWrapExceptions, null, given, null);
        }
        catch (Exception problem) when (problem is FormatException or OverflowException or ArgumentException)
        {
            return Failed(node, $"{node.Name}: {problem.Message}");
        }
    }
}
