using Newtonsoft.Json;

namespace Varnolo.Online.Cloud.Backend;

/// <summary>
/// Stores the values of an <see cref="ITreeStore"/> in the database, with one row for each plain value and none for the branches. For example, a house
/// with an owner and a size has the rows "houses/7/owner" and "houses/7/size".
/// </summary>
internal sealed class TreeTable(CloudSession session)
{
    /// <summary>Sorts after every path. Names are escaped, and "~" is the last character that escaping leaves as it is.</summary>
    private const string AfterAllPaths = "\u007F";

    public TreeSnapshot Read(CloudPath path)
    {
        var condition = CreateCondition(path);
        var rows = session.Query($"SELECT path, value FROM tree WHERE {condition} ORDER BY path",
            static row => (Path: row.GetString(0), Value: (string)row.GetValue(1)), condition.Arguments);
        var depth = path.Names.Length;
        var value = Build([.. rows.Select(row => (CloudPath.Parse(row.Path).Names, StoredValue.Read(row.Value)))], depth);
        return new(path.Name, value, JsonConvert.SerializeObject(value));
    }

    /// <summary>Finds the children of a node that themselves have a child with this name and value. Returns null if there are none.</summary>
    public IReadOnlyDictionary<string, object?>? Find(CloudPath path, string child, object value, int limit)
    {
        var grandchildDepth = path.Names.Length + 2;
        var conditions = CreateCondition(path);
        conditions.Add($"value = {conditions.AddArgument(StoredValue.Write(value, session.Now))}");
        var ending = conditions.AddArgument($"/{CloudPath.Of(child)}");
        conditions.Add($"substr(path, -length({ending})) = {ending}");
        var matches = session.Query(
            $"SELECT path FROM tree WHERE {conditions} ORDER BY path", static row => CloudPath.Parse(row.GetString(0)), conditions.Arguments);
        // The query also finds deeper nodes with the same name.
        var parents = matches.Where(match => match.Names.Length == grandchildDepth).Take(limit).Select(static match => match.Parent).ToList();
        return parents.Count == 0 ? null : parents.ToDictionary(static parent => parent.Name!, parent => Read(parent).Value);
    }

    public void Set(CloudPath path, object? value)
    {
        var condition = CreateCondition(path);
        session.Execute($"DELETE FROM tree WHERE {condition}", condition.Arguments);
        // If an ancestor has a plain value, replace it, because it now has children.
        for (var ancestor = path.Parent; !ancestor.IsRoot; ancestor = ancestor.Parent) session.Execute("DELETE FROM tree WHERE path = $0", ancestor.ToString());
        Add(path, value);
    }

    private void Add(CloudPath path, object? value)
    {
        switch (value)
        {
            case null:
                break;
            case IReadOnlyDictionary<string, object?> map:
                foreach (var (name, item) in map) Add(path.Child(name), item);
                break;
            case IReadOnlyList<object?> list:
                for (var i = 0; i < list.Count; i++) Add(path.Child($"{i}"), list[i]);
                break;
            case Timestamp:
                throw new CloudException(CloudError.InvalidArgument, "The tree cannot store times, only numbers");
            default:
                if (path.IsRoot) throw new CloudException(CloudError.InvalidArgument, "The root cannot have a value");
                if (value is ServerTime) value = new DateTimeOffset(session.Now.ToDateTime()).ToUnixTimeMilliseconds();
                session.Execute("INSERT INTO tree (path, value) VALUES ($0, $1)", path.ToString(), StoredValue.Write(value, session.Now));
                break;
        }
    }

    /// <summary>Returns the condition for a path and all paths below it.</summary>
    private static SqlConditions CreateCondition(CloudPath path)
    {
        // The paths below are sorted between these two. "0" is the character after the slash.
        var (first, end) = path.IsRoot ? ("", AfterAllPaths) : ($"{path}/", $"{path}0");
        var conditions = new SqlConditions();
        var itself = conditions.AddArgument($"{path}");
        conditions.Add($"(path = {itself} OR path >= {conditions.AddArgument(first)} AND path < {conditions.AddArgument(end)})");
        return conditions;
    }

    private static object? Build(List<(string[] Names, object? Value)> leaves, int depth)
    {
        if (leaves.Count == 0) return null;
        if (leaves[0].Names.Length == depth) return leaves[0].Value;
        var children = leaves.GroupBy(leaf => leaf.Names[depth]).ToDictionary(static child => child.Key, child => Build([.. child], depth + 1));

        // Lists are stored as children whose names are numbers.
        var positions = Enumerable.Range(0, children.Count).Select(static position => $"{position}").ToList();
        return positions.TrueForAll(children.ContainsKey) ? positions.ConvertAll(position => children[position]) : children;
    }
}
