/*
 * Turns the command line into one object that other code can read but not change, since its
 * setters are private. Parse goes through the arguments from left to right: SwitchOn handles an
 * option that stands alone, and for any other Take checks name and value before Set stores the
 * value. The first mistake ends the walk, so a caller gets either a complete set of options or
 * null with an exit code. Where an option is given twice, the later value replaces the earlier
 * one.
 */
using System.Globalization;
using OutGame.Backend;

/// <summary>What the command line asks for.</summary>
sealed class Options
{
    /// <summary>
    /// Take looks names up in this text, so an option with a value is refused until it is listed
    /// here with a space after its name. It needs a case in Set as well.
    /// </summary>
    const string Help = """
        --demo FILE      plays a script and ends
        --quick          draws only the pictures that a demo saves, and plays ten times as fast
        --data FOLDER    keeps the player's data there
        --seed N         fixes chance
        --locale CODE    speaks that language, such as ko, en or pt-BR
        --size 540x960   size of the window
        --screen NAME    opens one screen alone
        --lessons        begins with the lessons for new players, also in a demo or a scene
        --news           lets the camp's news open by themselves, also in a demo or a scene
        --server URL     plays on that server, and not on the game's own
        --developer      a saved content file counts at once, and F1 to F11 open the developer panel
        --check          lists the mistakes in the content and ends
        --help           this list
        """;

    public string? Demo { get; private set; }

    /// <summary>Only ever true with a demo: somebody who plays by hand wants to hear something.</summary>
    public bool IsQuick
    {
        // Worked out at each reading, so --quick may come before or after --demo. Without a demo
        // it is accepted, but reads as false.
        get => field && Demo is not null;
        private set;
    }

    public string? Data { get; private set; }
    public int? Seed { get; private set; }
    public string? Locale { get; private set; }
    public (int Width, int Height) Size { get; private set; } = (540, 960);
    /// <summary>
    /// Tells a player who asked for 540x960 from one who gave no size, as Size is the same for
    /// both.
    /// </summary>
    public bool HasOwnSize { get; private set; }
    public string? Screen { get; private set; }
    public string? Server { get; private set; }
    public bool IsDeveloper { get; private set; }
    public bool OnlyChecks { get; private set; }
    public bool HasLessons { get; private set; }
    public bool HasNews { get; private set; }

    /// <summary>
    /// Null when there is nothing to play, because the help was asked for or an option is wrong. The exit code tells
    /// which.
    /// </summary>
    /// <param name="errors">Where mistakes are told; null for the console.</param>
    public static Options? Parse(string[] arguments, out int exitCode, TextWriter? errors = null)
    {
        errors ??= Console.Error;
        exitCode = 0;
        var options = new Options();
        for (int i = 0; i < arguments.Length; i++)
        {
            string name = arguments[i];
            // Ends with exit code 0, and later arguments are not looked at. "--seed --help"
            // doesn't get here: --help is then taken for the missing value, and the exit code is
            // 2.
            if (name is "--help" or "-h")
            {
                Console.WriteLine(Help);
                return null;
            }
            if (options.SwitchOn(name))
                continue;
            // Moves on to the value, which the loop then steps over. After the last argument i
            // equals the length, and Take gets null.
            i++;
            if (options.Take(name, i < arguments.Length ? arguments[i] : null) is not { } mistake)
                continue;
            errors.WriteLine(mistake);
            errors.WriteLine(Help);
            exitCode = 2;
            return null;
        }
        return options;
    }

    /// <summary>Handles the options that have no value; false for any other.</summary>
    bool SwitchOn(string name)
    {
        switch (name)
        {
            case "--developer":
                IsDeveloper = true;
                return true;
            case "--check":
                OnlyChecks = true;
                return true;
            case "--quick":
                IsQuick = true;
                return true;
            case "--lessons":
                HasLessons = true;
                return true;
            case "--news":
                HasNews = true;
                return true;
            default:
                return false;
        }
    }

    /// <returns>What is wrong with the option, or null.</returns>
    string? Take(string name, string? value)
    {
        // The help lists each of these, with a space between the option and its value.
        if (!name.StartsWith("--", StringComparison.Ordinal) || !Help.Contains(name + " ", StringComparison.Ordinal))
            return $"There is no option {name}.";
        // Only two dashes count as the next option, so that "--seed -5" works.
        if (value is null || value.StartsWith("--", StringComparison.Ordinal))
            return $"{name} needs a value.";
        return Set(name, value) ? null : $"{name} can't be \"{value}\".";
    }

    /// <summary>False when the option can't have that value.</summary>
    bool Set(string name, string value)
    {
        // Some cases store the value before they judge it. A refused one goes no further, since
        // Parse then returns null instead of this object.
        switch (name)
        {
            case "--demo":
                Demo = value;
                return true;
            case "--data":
                Data = value;
                return true;
            case "--screen":
                Screen = value;
                return true;
            case "--server":
                Server = value;
                return BackendEndpoints.IsSafe(value);
            case "--locale":
                Locale = value;
                return Translations.Knows(ContentFolder.Find(), value);
            case "--seed":
                // The result must be returned, since a failed parse also gives 0, which is a valid
                // seed.
                bool isNumber = int.TryParse(value, CultureInfo.InvariantCulture, out int seed);
                Seed = seed;
                return isNumber;
            case "--size":
                string[] sides = value.Split('x');
                // Only plain digits around one small x pass: "540x960" gives 540 and 960, while
                // "540x", "-540x960" and "540X960" are refused.
                if (
                    sides.Length != 2
                    || !int.TryParse(sides[0], NumberStyles.None, CultureInfo.InvariantCulture, out int width)
                    || !int.TryParse(sides[1], NumberStyles.None, CultureInfo.InvariantCulture, out int height)
                )
                    return false;
                Size = (width, height);
                HasOwnSize = true;
                // Both limits are allowed: 100x16000 passes, 99x960 doesn't.
                return width is >= 100 and <= 16000 && height is >= 100 and <= 16000;
            default:
                return false;
        }
    }
}
