using System.ComponentModel;
using System.Reflection;
using System.Text.Json;

/// <summary>
/// Finds and starts the trials, which are all methods marked with <see cref="TrialAttribute"/>. Each plays the real
/// game without a window, does to it what bad luck does (power cuts, lost answers, taps at random), and compares what
/// must agree afterwards. <see cref="Findings"/> collect what was wrong, and tell it with the figures at the end.
/// </summary>
static class Trials
{
    /// <summary>This machine lacks what the trial needs: `./test` counts it as skipped.</summary>
    public const int Untried = 77;

    public static async Task<int> Run(string[] words)
    {
        (MethodInfo Method, TrialAttribute Asked)[] all =
        [
            .. typeof(Trials)
                .Assembly.GetTypes()
                .SelectMany(type =>
                    type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.DeclaredOnly)
                )
                .Select(method => (Method: method, Asked: method.GetCustomAttribute<TrialAttribute>()))
                .Where(trial => trial.Asked is not null)
                .OrderBy(trial => trial.Asked.Name, StringComparer.Ordinal),
        ];
        if (words is [] or ["--help"])
        {
            foreach (var folder in all.Where(IsWhole).GroupBy(trial => trial.Asked.Folder).OrderBy(one => one.Key))
                Console.WriteLine($"{folder.Key}\n{string.Concat(folder.Select(trial => $"  {Usage(trial)}\n"))}");
            return 0;
        }
        if (words is ["--names"])
        {
            foreach ((_, TrialAttribute asked) in all.Where(IsWhole))
                Console.WriteLine(asked.Name);
            return 0;
        }
        (MethodInfo Method, TrialAttribute Asked) meant = Array.Find(all, trial => trial.Asked.Name == words[0]);
        if (meant.Method is not { } method || Fill(method.GetParameters(), words[1..]) is not { } values)
        {
            Console.Error.WriteLine(meant.Method is null ? "There is no such trial; --help lists them." : Usage(meant));
            return 2;
        }
        return method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, values, null) switch
        {
            Task<int> lasting => await lasting,
            int result => result,
            _ => throw new InvalidOperationException(
                $"{method.Name} of {method.DeclaringType} doesn't say whether all went well."
            ),
        };
    }

    /// <summary>Writes what was found as one line that programs can read.</summary>
    public static void Tell(object figures) => Console.WriteLine(JsonSerializer.Serialize(figures));

    /// <summary>
    /// Others are only parts of a trial, such as the game that is to be killed: those must be told a folder.
    /// </summary>
    static bool IsWhole((MethodInfo Method, TrialAttribute) trial) =>
        trial.Method.GetParameters() is not [{ HasDefaultValue: false } first, ..]
        || first.ParameterType != typeof(string);

    static string Usage((MethodInfo Method, TrialAttribute Asked) trial) =>
        $"{trial.Asked.Name, -20} {trial.Asked.About}{string.Concat(trial.Method.GetParameters().Select(Usage))}";

    static string Usage(ParameterInfo one) =>
        one switch
        {
            { HasDefaultValue: false } => $" {one.Name.ToUpperInvariant()}",
            { ParameterType: var type } when type == typeof(bool) => $" [--{one.Name}]",
            _ => $" [--{one.Name} {one.DefaultValue ?? "..."}]",
        };

    /// <summary>Reads the values of the parameters from the words of the command. Null when they don't fit.</summary>
    static object?[]? Fill(ParameterInfo[] parameters, string[] words)
    {
        object?[] values = [.. parameters.Select(one => one.HasDefaultValue ? one.DefaultValue : null)];
        for (int at = 0, next = 0; at < words.Length; at++)
        {
            bool isNamed = words[at].StartsWith("--", StringComparison.Ordinal);
            int place = isNamed ? Array.FindIndex(parameters, one => $"--{one.Name}" == words[at]) : next++;
            if (place < 0 || place >= parameters.Length)
                return null;
            Type type = parameters[place].ParameterType;
            if (isNamed && type == typeof(bool))
                values[place] = true;
            else if (isNamed && ++at == words.Length)
                return null;
            else if (type == typeof(string[]))
                values[place] = words[at].Split(',');
            else if (TypeDescriptor.GetConverter(type) is var reader && reader.IsValid(words[at]))
                values[place] = reader.ConvertFromInvariantString(words[at]);
            else
                return null;
        }
        return parameters.Where((one, place) => !one.HasDefaultValue && values[place] is null).Any() ? null : values;
    }
}
