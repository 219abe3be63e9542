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
            target == null ? [] : [.. new MemberWalk(members, allowedTypes).PathsIn(target, parentByType)];
    }

    private sealed class MemberWalk(CoreU.MemberType members, Type[] allowedTypes)
    {
        // The object being visited and those that contain it. They're skipped if one of their members refers back to them, which would cause an endless loop.
        // Structs are copied each time they're read, so they can't be recognised. Their type stands for them.
        private readonly HashSet<object> _visiting = new(ReferenceEqualityComparer.Instance);

        public IEnumerable<string> PathsIn(object target, bool parentByType)
        {
            var type = target.GetType();
            var identity = type.IsValueType ? type : target;
            if (!_visiting.Add(identity)) yield break;
            var elementType = CoreU.ElementType(type);
            var canListElements = members.HasFlag(CoreU.MemberType.ArrayElements) && elementType != null && CanLookInto(type);
            var paths = canListElements
                ? PathsInElements((IEnumerable)target, elementType!, prefix: parentByType ? $"{type.Name}/" : "")
                : PathsInMembers(target, type, parentByType);
            foreach (var path in paths) yield return path;
            _visiting.Remove(identity);
        }

        private IEnumerable<string> PathsInElements(IEnumerable list, Type elementType, string prefix)
        {
            if (!CanLookInto(elementType)) return [];
            return list.Cast<object?>().SelectMany((element, index) => PathsBelow($"{prefix}Element {index}", element));
        }

        private IEnumerable<string> PathsInMembers(object target, Type type, bool parentByType)
        {
            foreach (var member in MembersOf(type))
            {
                var path = parentByType ? $"{member.DeclaringType!.Name}/{member.Name}" : member.Name;
                var memberType = CoreU.TypeOf(member);
                if (CanLookInto(memberType))
                    foreach (var subPath in PathsBelow(path, CoreU.ValueOf(member, target))) yield return subPath;
                else if (allowedTypes.Length == 0 || IsAllowed(memberType))
                    yield return path;
            }
        }

        private IEnumerable<string> PathsBelow(string path, object? value) =>
            value == null ? [] : PathsIn(value, parentByType: false).Select(subPath => $"{path}/{subPath}");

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
            return members.HasFlag(hasPublicSetter ? CoreU.MemberType.PublicSetProperties : CoreU.MemberType.PrivateSetProperties);
        }

        private bool CanLookInto(Type type)
        {
            var isSimpleValue = type.IsPrimitive || type.IsEnum || type == typeof(string);
            var isPartOfScene = typeof(Stageobject).IsAssignableFrom(type);
            // This also excludes object and Delegate, because their values can be callbacks.
            var canBeCallback = type.IsAssignableFrom(typeof(Action));
            return !isSimpleValue && !isPartOfScene && !canBeCallback && !type.IsInterface && !IsAllowed(type);
        }

        /// <summary>Whether the type or the type of its elements is one of the allowed types.</summary>
        private bool IsAllowed(Type type)
        {
            var elementType = CoreU.ElementType(type);
            return allowedTypes.Any(allowed => allowed.IsAssignableFrom(type) || allowed.IsAssignableFrom(elementType));
        }
    }
}
