using System.Reflection;
using System.Text.RegularExpressions;
using OutGame.Backend;
using Xunit;

/// <summary>
/// docs/functions.md says what goes over the wire: stored answers, other versions of the game and other servers rely on
/// each name and each default there.
/// </summary>
public sealed class FunctionTableTests : IDisposable
{
    static readonly Dictionary<Type, string> _names = new()
    {
        [typeof(string)] = "text",
        [typeof(bool)] = "flag",
        [typeof(int)] = "int",
        [typeof(long)] = "long",
        [typeof(float)] = "float",
        [typeof(double)] = "double",
    };

    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly InstantServer _server = new();
    readonly SortedSet<string> _functions = new(StringComparer.Ordinal),
        _records = new(StringComparer.Ordinal);
    readonly HashSet<Type> _seen = [];

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void The_table_lists_every_function_and_every_record()
    {
        foreach (
            Type type in typeof(BackendClient)
                .Assembly.GetTypes()
                .Where(type => type.IsSubclassOf(typeof(BackendClient)))
        )
        foreach (
            MethodInfo method in type.GetMethods(
                    BindingFlags.Instance | BindingFlags.Public | BindingFlags.DeclaredOnly
                )
                .Where(method => method.ReturnType.IsAssignableTo(typeof(Task)))
        )
            Describe(type, method, AnyArgument);
        Describe(
            typeof(FirebaseMailBackendClient),
            typeof(FirebaseMailBackendClient).GetMethod("ClaimMailAsync"),
            type =>
                type == typeof(MailClaimRequest)
                    ? new MailClaimRequest { mailId = "border_blockade_settlement_1" }
                    : AnyArgument(type)
        );

        string page = Path.Combine(ContentFolder.Find(), "..", "docs", "functions.md");
        string[] old = File.ReadAllLines(page);
        // Both tables begin below such a line.
        var tables = new Queue<IEnumerable<string>>([_functions, _records]);
        string[] real =
        [
            .. old.Where(static line => !IsRow(line))
                .SelectMany(line =>
                    line.StartsWith("| ---", StringComparison.Ordinal) ? tables.Dequeue().Prepend(line) : [line]
                ),
        ];
        if (real.SequenceEqual(old))
            return;
        File.WriteAllLines(page, real);
        Assert.Fail(
            "docs/functions.md was written anew. Look at what changed:\n"
                + string.Join('\n', [.. real.Except(old).Select(Added), .. old.Except(real).Select(Gone)])
        );

        static bool IsRow(string line) => line.StartsWith("| `", StringComparison.Ordinal);
        static string Added(string line) => "+ " + line;
        static string Gone(string line) => "- " + line;
    }

    static object? AnyArgument(Type type) =>
        type == typeof(string) ? "x"
        : type == typeof(CancellationToken) ? CancellationToken.None
        : Activator.CreateInstance(type);

    void Describe(Type client, MethodInfo method, Func<Type, object?> argument)
    {
        object asked = Activator.CreateInstance(client, _server);
        _server.Requests.Clear();
        _server.Usual = """{"ok":true,"data":{"ok":true}}""";
        // An answer that is kept is asked for only once.
        Call(out _);
        Call(out _);
        (string function, string body) = _server.Requests[0];
        bool isKept = _server.Requests.Count == 1;
        _server.Usual = """{"ok":false}""";
        asked = Activator.CreateInstance(client, _server);
        bool isNothing = Call(out object? answer) && answer is null;

        Type response = method.ReturnType.GetGenericArguments()[0];
        string reading =
            response == typeof(string)
                ? "as it came"
                : string.Join(
                    ", ",
                    ((string[])[isKept ? "kept" : "", isNothing ? "nothing when refused" : ""]).Where(word =>
                        word.Length > 0
                    )
                );
        _functions.Add(
            $"| `{function}` | "
                + Regex.Replace(client.Name, "Firebase|Backend|Client", "")
                + $".{method.Name} | {(body.Length > 0 ? $"`{body}`" : "")} | "
                + $"{(response == typeof(string) ? "" : $"`{response.Name}`")} | {reading} |"
        );
        AddRecord(response);
        foreach (ParameterInfo parameter in method.GetParameters())
            AddRecord(parameter.ParameterType);

        bool Call(out object? answer)
        {
            var task = (Task)
                method.Invoke(
                    asked,
                    [.. method.GetParameters().Select(parameter => argument(parameter.ParameterType))]
                );
            Assert.True(task.IsCompleted, method.Name);
            answer = task.IsCompletedSuccessfully ? ((dynamic)task).Result : null;
            return task.IsCompletedSuccessfully;
        }
    }

    void AddRecord(Type? type)
    {
        if (type is null || type.Assembly != typeof(BackendEnvelope<>).Assembly || type.IsEnum || !_seen.Add(type))
            return;
        object made = Activator.CreateInstance(type);
        var fields = new List<string>();
        for (Type? at = type; at != typeof(object); at = at.BaseType)
            fields.InsertRange(
                0,
                at.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.DeclaredOnly)
                    .Select(field =>
                    {
                        foreach (
                            Type part in field.FieldType.IsGenericType
                                ? field.FieldType.GetGenericArguments()
                                : [field.FieldType]
                        )
                            AddRecord(part);
                        return $"{field.Name} {NameOf(field.FieldType)}{Default(field.GetValue(made))}";
                    })
            );
        _records.Add($"| `{type.Name}` | {string.Join(", ", fields)} |");
    }

    static string NameOf(Type type) =>
        !type.IsGenericType ? _names.GetValueOrDefault(type, type.Name)
        : type.GetGenericTypeDefinition() == typeof(List<>) ? $"list of {NameOf(type.GetGenericArguments()[0])}"
        : $"map of {NameOf(type.GetGenericArguments()[1])}";

    /// <summary>What an answer that leaves it out is read as, unless it is empty, 0 or false.</summary>
    static string Default(object? value) =>
        value switch
        {
            null => " = null",
            bool flag => flag ? " = true" : "",
            string or System.Collections.IEnumerable => "",
            IConvertible number when !value.GetType().IsEnum => Convert.ToDouble(number, null) == 0
                ? ""
                : FormattableString.Invariant($" = {number}"),
            _ => "",
        };
}
