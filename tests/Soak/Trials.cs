using System.ComponentModel;
using System.Reflection;
using System.Text.Json;

/// <summary>
/// Finds and starts the trials, which are all methods marked with <see cref="TrialAttribute"/>. Each plays the real
/// game without a window, does to it what bad luck does (power cuts, lost answers, taps at random), and compares what
/// must agree afterwards. Most are built alike: `Try` goes through one game after the other, `Live` is one of them,
/// from its start until the power fails, and `Compare` says what must be true then. What was wrong is collected in
/// <see cref="Findings"/>, and the figures are written at the end.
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
        if (words is ["--names"])
        {
            foreach ((_, TrialAttribute asked) in all.Where(trial => !IsPart(trial.Method)))
                Console.WriteLine(asked.Name);
            return 0;
        }
        foreach ((MethodInfo method, _) in all.Where(trial => trial.Asked.Name == words.FirstOrDefault()))
            if (Fill(method.GetParameters(), words[1..]) is { } values)
                return method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, values, null) switch
                {
                    Task<int> lasting => await lasting,
                    int result => result,
                    _ => throw new InvalidOperationException(
                        $"{method.Name} of {method.DeclaringType} doesn't say whether all went well."
                    ),
                };
        foreach ((MethodInfo method, TrialAttribute asked) in all)
            Console.Error.WriteLine(
                $"{asked.Name}{string.Concat(method.GetParameters().Select(Usage))}\n        {asked.About}"
            );
        return 2;
    }

    /// <summary>Writes what was found as one line that programs can read.</summary>
    public static void Tell(object figures) => Console.WriteLine(JsonSerializer.Serialize(figures));

    /// <summary>
    /// Whether this is only a part of another trial, such as the game that is to be killed: those must be told a
    /// folder.
    /// </summary>
    static bool IsPart(MethodInfo trial) =>
        trial.GetParameters() is [{ HasDefaultValue: false } first, ..] && first.ParameterType == typeof(string);

    static string Usage(ParameterInfo one) =>
        one switch
        {
            { HasDefaultValue: false } => $" {one.Name.ToUpperInvariant()}",
            { ParameterType: var type } when type == typeof(bool) => $" [--{one.Name}]",
            _ => $" [--{one.Name} {one.DefaultValue ?? "..."}]",
        };

    /// <summary>
    /// Reads the values of the parameters from the words of the command. Null when they don't fit, since another trial
    /// of the same name may take them.
    /// </summary>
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
            else
                values[place] =
                    type == typeof(string[])
                        ? words[at].Split(',')
                        : TypeDescriptor.GetConverter(type).ConvertFromInvariantString(words[at]);
        }
        return parameters.Where((one, place) => !one.HasDefaultValue && values[place] is null).Any() ? null : values;
    }
}
