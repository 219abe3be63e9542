using Varnolo.Online.Cloud;
using Varnolo.Online.Promises;

namespace Varnolo.Online.Kinnet;

/// <summary>Reads and writes single nodes of the cloud's tree.</summary>
public partial class Syncer
{
    internal enum ChangeOutcome
    {
        Changed,

        /// <summary>The function left the node as it was, or failed.</summary>
        Unchanged,

        /// <summary>The node doesn't exist, or the function has deleted it.</summary>
        MissingOrDeleted,
    }

    /// <param name="Map">The node's new dictionary. Empty unless the node was changed.</param>
    internal sealed record ChangeResult(ChangeOutcome Outcome, IReadOnlyDictionary<string, object?> Map);

    internal static Task<TreeSnapshot> Read(TreeNode node) => node.Tree.Read(node.Path);

    internal static Task Set(TreeNode node, object? value) => node.Tree.Set(node.Path, value);

    private static Task Update(TreeNode node, IReadOnlyDictionary<string, object?> children) => node.Tree.Update(node.Path, children);

    /// <summary>Changes a node atomically, if it exists.</summary>
    /// <param name="change">
    /// Receives the node's dictionary, and returns the change, or null to leave the node as it is. Runs again if another player changes the node at the same
    /// time. Can throw a <see cref="PromiseException"/> to fail the whole operation. Other exceptions are only logged.
    /// </param>
    internal static async Task<ChangeResult> Change(TreeNode node, Func<IReadOnlyDictionary<string, object?>, TreeChange?> change)
    {
        var exists = false;
        var after = await node.Tree.Change(node.Path, value =>
        {
            exists = value != null;
            if (!exists) return null;
            try
            {
                return change(RecordMapper.AsMap(value));
            }
            catch (Exception exception) when (exception is not PromiseException)
            {
                Log.Exception(exception, $"{LogTag} Could not change {node.Path}");
                return null;
            }
        });
        var map = RecordMapper.AsMap(after?.Value);
        if (!exists) return new(ChangeOutcome.MissingOrDeleted, map);
        if (after == null) return new(ChangeOutcome.Unchanged, map);
        var isDeleted = map.Count == 0;
        return new(isDeleted ? ChangeOutcome.MissingOrDeleted : ChangeOutcome.Changed, map);
    }
}
