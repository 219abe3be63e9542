using System.Collections;
using System.Reflection;
using Stagix;

namespace Varnolo.Core.Utilities;

/// <summary>Members of <see cref="CoreU"/> that the game doesn't use.</summary>
internal static partial class CoreUExtensions
{
    extension(CoreU)
    {
        /// <summary>Returns the paths of all public members of an object, down to simple values, such as "Settings/Volume".</summary>
        /// <param name="parentByType">Whether each path begins with the type that declares the member, such as "Player/Settings/Volume".</param>
        /// <param name="allowedTypes">If not empty, only members of these types are listed, and their own members aren't.</param>
        public static List<string> GetMemberList(object? target, CoreU.MemberType members, bool parentByType, params Type[] allowedTypes) =>
            new MemberWalk(members, allowedTypes).FindPaths(target, parentByType);
    }

    private sealed class MemberWalk(CoreU.MemberType members, Type[] allowedTypes)
    {
        private readonly List<string> _paths = [];

        /// <summary>
        /// The object being visited and those that contain it. A member that refers back to one of them is skipped, or the walk would never end.
        /// </summary>
        private readonly HashSet<object> _visiting = new(ReferenceEqualityComparer.Instance);

        public List<string> FindPaths(object? target, bool parentByType)
        {
            Visit(target, prefix: "", parentByType);
            return _paths;
        }

        /// <summary>Adds the paths of everything in an object.</summary>
        /// <param name="prefix">The object's own path, with a slash at its end.</param>
        /// <param name="parentByType">Whether to begin the paths with a type. Only used for the outermost object.</param>
        private void Visit(object? target, string prefix, bool parentByType = false)
        {
            if (target == null) return;
            var type = target.GetType();
            // A struct is copied each time it's read, so it can only be recognised by its type.
            var identity = type.IsValueType ? type : target;
            if (!_visiting.Add(identity)) return;
            var canVisitElements = members.HasFlag(CoreU.MemberType.ArrayElements) && CanLookInto(type);
            var elementType = canVisitElements ? CoreU.ElementType(type) : null;
            if (elementType == null)
            {
                VisitMembers(target, type, prefix, parentByType);
            }
            else if (CanLookInto(elementType))
            {
                var listPrefix = parentByType ? $"{prefix}{type.Name}/" : prefix;
                VisitElements((IEnumerable)target, listPrefix);
            }
            _visiting.Remove(identity);
        }

        private void VisitElements(IEnumerable list, string prefix)
        {
            foreach (var (index, element) in list.Cast<object?>().Index()) Visit(element, $"{prefix}Element {index}/");
        }

        private void VisitMembers(object target, Type type, string prefix, bool parentByType)
        {
            foreach (var member in MembersOf(type))
            {
                var path = prefix + (parentByType ? $"{member.DeclaringType!.Name}/{member.Name}" : member.Name);
                var memberType = CoreU.TypeOf(member);
                if (CanLookInto(memberType)) Visit(CoreU.ValueOf(member, target), $"{path}/");
                else if (allowedTypes.Length == 0 || IsAllowed(memberType)) _paths.Add(path);
            }
        }

        private IEnumerable<MemberInfo> MembersOf(Type type)
        {
            const BindingFlags PublicInstance = BindingFlags.Public | BindingFlags.Instance;
            var fields = members.HasFlag(CoreU.MemberType.Field) ? type.GetFields(PublicInstance) : [];
            var properties = type.GetProperties(PublicInstance).Where(IsIncluded);
            return fields.Concat<MemberInfo>(properties);
        }

        private bool IsIncluded(PropertyInfo property)
        {
            if (property.GetIndexParameters().Length > 0) return false;
            var hasPublicSetter = property.GetSetMethod() != null;
            // Properties without any setter count as those with a private one.
            var kind = hasPublicSetter ? CoreU.MemberType.PublicSetProperties : CoreU.MemberType.PrivateSetProperties;
            return members.HasFlag(kind);
        }

        /// <summary>Whether to list the members of a value instead of the value itself.</summary>
        private bool CanLookInto(Type type)
        {
            var isSimpleValue = type.IsPrimitive || type.IsEnum || type == typeof(string);
            var isPartOfScene = typeof(Stageobject).IsAssignableFrom(type);
            // True for the type Action, and for Delegate and object, whose values can be an Action.
            var canHoldCallback = type.IsAssignableFrom(typeof(Action));
            var isWanted = IsAllowed(type);
            return !isSimpleValue && !isPartOfScene && !canHoldCallback && !type.IsInterface && !isWanted;
        }

        /// <summary>Whether the type or the type of its elements is one of the allowed types.</summary>
        private bool IsAllowed(Type type)
        {
            var elementType = CoreU.ElementType(type);
            return allowedTypes.Any(allowed => allowed.IsAssignableFrom(type) || allowed.IsAssignableFrom(elementType));
        }
    }
}
