/*
 * Finds each backend client by reflection, calls its methods against an `InstantServer` and writes
 * down what was sent and how the answer was read. `Describe` makes one row per call and hands the
 * types of parameters and response to `_rows`; at the end `DocsTables` gets both. A new client or
 * method is therefore picked up without a change here, as long as `AnyArgument` can make its
 * arguments.
 */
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
    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly InstantServer _server = new();
    /// <summary>
    /// Sorted by ordinal value, so the order of the rows depends neither on reflection nor on the
    /// culture, and equal rows become one.
    /// </summary>
    readonly SortedSet<string> _functions = new(StringComparer.Ordinal);
    readonly RecordRows _rows = new();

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
        // The loop has already called this method with an empty request. It is described once more
        // with a particular mail id, because what is sent can depend on it.
        Describe(
            typeof(FirebaseMailBackendClient),
            typeof(FirebaseMailBackendClient).GetMethod("ClaimMailAsync"),
            type =>
                type == typeof(MailClaimRequest)
                    ? new MailClaimRequest { mailId = "border_blockade_settlement_1" }
                    : AnyArgument(type)
        );

        new DocsTables("functions.md").Write(_functions, _rows.Records);
    }

    /// <summary>
    /// Other types are created empty, so a parameter's type needs a constructor without parameters.
    /// </summary>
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
        // Two calls but one request: the client has answered the second from what it kept.
        bool isKept = _server.Requests.Count == 1;
        _server.Usual = """{"ok":false}""";
        // A new client, since one that keeps its answer could still give the granted one. A
        // refusal counts as "nothing" only if the call succeeds with null; one that throws
        // doesn't.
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
        _rows.Add(response);
        foreach (ParameterInfo parameter in method.GetParameters())
            _rows.Add(parameter.ParameterType);

        bool Call(out object? answer)
        {
            // The server answers within the call, so the task must already be completed when
            // `Invoke` returns. The result type differs per method, which is why `Result` is read
            // through `dynamic`.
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
}
